#include "engine/input/PointerEvents.h"

#include <gtest/gtest.h>

#include "engine/data/ClassRegistry.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"
#include "tests/support/CanvasWorld.h"

namespace {

// Writes down what it hears, but for the drag events, which PointerDragDiary adds.
class PointerDiary : public Component,
                     public IPointerEnterHandler,
                     public IPointerLeaveHandler,
                     public IPointerDownHandler,
                     public IPointerUpHandler,
                     public IPointerClickHandler {
public:
    static void Describe(Fields<PointerDiary>& f) {
        f.Base<Component>();
        f.Base<IPointerEnterHandler>();
        f.Base<IPointerLeaveHandler>();
        f.Base<IPointerDownHandler>();
        f.Base<IPointerUpHandler>();
        f.Base<IPointerClickHandler>();
    }
    void OnPointerEnter(PointerEvent&) override { Note("enter"); }
    void OnPointerLeave(PointerEvent&) override { Note("leave"); }
    void OnPointerDown(PointerEvent& event) override { Note(event.IsPrimary() ? "down" : "otherDown"); }
    void OnPointerUp(PointerEvent&) override { Note("up"); }
    void OnPointerClick(PointerEvent& event) override { Note(fmt::format("click{}", event.clickCount)); }

    void Note(std::string_view what) { heard += fmt::format("{}{}", heard.empty() ? "" : " ", what); }

    std::string heard;
};

class PointerDragDiary : public PointerDiary, public IBeginDragHandler, public IDragHandler, public IEndDragHandler {
public:
    static void Describe(Fields<PointerDragDiary>& f) {
        f.Base<PointerDiary>();
        f.Base<IBeginDragHandler>();
        f.Base<IDragHandler>();
        f.Base<IEndDragHandler>();
    }
    void OnBeginDrag(PointerEvent&) override { Note("begin"); }
    void OnEndDrag(PointerEvent&) override { Note("end"); }
    void OnDrag(PointerEvent& event) override {
        Note("drag");
        if (!heir) return;
        event.dragTarget = heir;
        PointerEvents::Deliver(heir, &IBeginDragHandler::OnBeginDrag, event);
    }

    Ref<SceneObject> heir;
};

// From the top left: List covers 0 0 to 400 400, Row within it 0 0 to 400 100, and Other 600 0 to 700 100.
struct PointerWorld : CanvasWorld {
    PointerWorld()
        : CanvasWorld(R"(
        <object name="List" rect="top-left 0 0 400 400"><HitArea/>
          <object name="Row" rect="top-left 0 0 400 100"><object name="Icon" rect="fill"><HitArea/></object></object>
        </object>
        <object name="Other" rect="top-left 600 0 100 100"><HitArea/></object>)") {}

    PointerDragDiary& list = (ClassRegistry::Add<PointerDragDiary>(), Find("List").Add<PointerDragDiary>());
    PointerDiary& row = (ClassRegistry::Add<PointerDiary>(), Find("Row").Add<PointerDiary>());
};

}  // namespace

TEST(PointerEvents, AGestureReachesTheNearestHandlers) {
    const struct {
        const char *lines, *row, *list;
    } cases[] = {
        {"tap 50 50", "enter down up click1 leave", "enter leave"},
        {"tap 50 300 \n tap 50 300 \n wait 0.5 \n tap 50 300", "",
         "enter down up click1 leave enter down up click2 leave enter down up click1 leave"},
        {"finger 0 at 50 50 \n finger 0 at 50 55 \n finger 0 up", "enter down up click1 leave", "enter leave"},
        {"finger 0 at 50 50 \n finger 0 at 50 60 \n finger 0 at 50 50 \n finger 0 up", "enter down up leave",
         "enter begin drag drag end leave"},
        {"finger 0 at 50 300 \n finger 0 at 900 300 \n finger 0 up", "", "enter down leave begin drag up end"},
        {"finger 0 at 50 98 \n finger 0 at 50 103 \n finger 0 up", "enter down leave up", "enter leave"},
        {"finger 0 at 50 300 \n tap 50 50", "enter down up click1 leave", "enter down enter leave"},
        {"mouse at 50 50 \n mouse Left \n mouse at 50 300", "enter down up click1 leave", "enter"},
        {"mouse at 50 50 \n mouse Right", "enter otherDown up click1", "enter"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.lines);
        PointerWorld world;
        world.Do(test.lines);
        EXPECT_EQ(world.row.heard, test.row);
        EXPECT_EQ(world.list.heard, test.list);
    }
}

TEST(PointerEvents, ACanceledTouchIsNoClick) {
    PointerWorld world;
    world.Do("finger 0 at 50 50");
    InputFeed::CancelAll();
    world.Step();
    EXPECT_EQ(world.row.heard, "enter down up leave");
}

TEST(PointerEvents, AHandlerThatIsSwitchedOffIsPassedOver) {
    PointerWorld world;
    world.row.SetEnabled(false);
    world.Do("tap 50 50");
    EXPECT_EQ(world.list.heard, "enter down up click1 leave");
}

TEST(PointerEvents, ADragChangesHands) {
    PointerWorld world;
    auto& other = world.Find("Other").Add<PointerDragDiary>();
    world.list.heir = &other.Object();
    world.Do("finger 0 at 50 300 \n finger 0 at 50 320 \n finger 0 at 50 340 \n finger 0 up");
    EXPECT_EQ(world.list.heard, "enter down begin drag up leave");
    EXPECT_EQ(other.heard, "begin drag end");
}

TEST(PointerEvents, WhatIsHeldMayBeDestroyed) {
    PointerWorld world;
    world.Do("finger 0 at 50 50 \n finger 0 at 50 70");
    world.Find("List").Destroy();
    world.Do("finger 0 at 50 90 \n finger 0 at 650 50 \n finger 0 up");

    const Ref<Button> button = &world.Find("Other").Add<Button>();
    button->onClick.Listen(*button, [&] { world.Find("Canvas").DestroyNow(); });
    world.Do("tap Other \n tap 650 50");
    EXPECT_FALSE(button);
}
