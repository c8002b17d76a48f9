#include <dlfcn.h>
#include <gtest/gtest.h>
#include <pthread.h>

#include <atomic>
#include <chrono>
#include <thread>

namespace gl_driver_test {
namespace {

TEST(GlDriver, AMutexThatALibraryDestroysLastsUntilItsHolderLetsGo) {
    const auto destroyFromALibrary =
        reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));
    pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
    std::atomic<bool> held = false, letGo = false;
    std::thread holder([&] {
        pthread_mutex_lock(&mutex);
        held = true;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        letGo = true;
        pthread_mutex_unlock(&mutex);
    });
    while (!held) std::this_thread::yield();

    EXPECT_EQ(destroyFromALibrary(&mutex), 0);
    EXPECT_TRUE(letGo);
    holder.join();
}

}  // namespace
}  // namespace gl_driver_test
