#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "game/shell/dialogs/UINotification.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"
#include "tests/support/CanvasWorld.h"

namespace {

using Toasts = ZRUINotificationManager;

struct NotificationTest : testing::Test {
    static void Raise(std::string_view name, std::string title = {}) {
        Toasts::QueueEntry(std::make_unique<UISimpleNotificationData>(Toasts::GetListedNotification(name), title, ""));
    }

    CanvasWorld world{R"(
        <object name="Manager"><ZRUINotificationManager m_externallyReferencedNotifications="../Toast, ../Blink"/></object>
        <object name="Toast" rect="center 400 100" active="false"><TextLabel/><UINotificationSimple m_titleText="."/></object>
        <object name="Blink" active="false"><ZRUINotification m_duration="0"/></object>)"};
};

TEST_F(NotificationTest, ToastsFollowEachOtherWhileTheGameIsPaused) {
    Time::SetScale(0);
    Raise("Toast", "One");
    Raise("Nobody");
    Raise("Blink");
    Raise("Toast", "Two");
    world.Play(1.9f);
    world.Do("expect text One");
    EXPECT_EQ(Toasts::GetQueuedNotificationCount(), 3);
    world.Play(0.5f);
    world.Do("expect text Two \n expect object Blink inactive");
    world.Play(1.55f);
    EXPECT_TRUE(Toasts::IsNotificationActive());
    world.Play(0.3f);
    EXPECT_FALSE(Toasts::GetActiveNotification() || world.Find("Toast").IsActive());
}

TEST_F(NotificationTest, AToastWaitsForWhoeverLooksAtAnotherWindow) {
    Raise("Toast", "One");
    world.Play(1);
    world.Do("pause \n wait 5 \n resume \n expect text One");
    world.Play(1.3f);
    EXPECT_FALSE(Toasts::IsNotificationActive());
}

TEST_F(NotificationTest, ToastSlidesDownRestsAndSlidesBack) {
    const auto height = [&] { return world.Get<UIRect>("Toast").AnchoredPosition().y; };
    for (int showing = 0; showing < 2; ++showing) {
        Raise("Toast");
        world.Step(2);
        EXPECT_GT(height(), 200);
        world.Play(1);
        EXPECT_NEAR(height(), 0, 0.01f);
        world.Play(0.9f);
        EXPECT_GT(height(), 100);
        world.Play(0.5f);
    }
}

}  // namespace
