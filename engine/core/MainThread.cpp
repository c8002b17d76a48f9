#include "engine/core/MainThread.h"

#include <mutex>
#include <thread>
#include <utility>
#include <vector>

namespace {

const std::thread::id g_mainThread = std::this_thread::get_id();
std::mutex g_postedMutex;
std::vector<std::function<void()>> g_posted;

std::vector<std::function<void()>> TakePosted() {
    const std::scoped_lock lock(g_postedMutex);
    return std::exchange(g_posted, {});
}

}  // namespace

bool MainThread::IsCurrent() { return std::this_thread::get_id() == g_mainThread; }

void MainThread::Post(std::function<void()> work) {
    const std::scoped_lock lock(g_postedMutex);
    g_posted.push_back(std::move(work));
}

void MainThread::RunPosted() {
    for (const auto& work : TakePosted()) work();
}

void MainThread::DropPosted() { TakePosted(); }
