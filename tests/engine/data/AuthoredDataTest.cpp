/*
 * Reads objects, records and templates from XML and checks the values, references and reported
 * errors that come out. The types at the top exist for these tests: each lists its fields and
 * operations in Describe, and the fixture registers the ones that the texts call by name. A test
 * then adds files, loads a text and looks at the components, taking the errors where it expects
 * some. Most of the later tests concern references: how paths find their target, and how
 * references are carried over when objects are copied, changed or replaced.
 */
#include <gmock/gmock.h>

#include <sstream>

#include "engine/data/ClassRegistry.h"
#include "engine/data/FieldReader.h"
#include "engine/math/Curve.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Template.h"
#include "tests/support/TestWorld.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// The values are separate bits, so that a Flags field can hold both at once.
enum class Hand { Left = 1, Right = 2 };
ENUM_NAMES(Hand, Left, Right);

// Not a component itself, so a Ref to it must find whichever component on the object implements
// it.
struct IRingable {
    virtual ~IRingable() = default;
    virtual int Rings() const = 0;
};

// Holds a list of its own kind, which makes the reader, the writer and the copying of references
// go down more than one level.
struct Pack {
    static void Describe(Fields<Pack>& f) {
        FIELD(Name);
        // Written out as a child element; the texts below give it as an element in one place and
        // as an attribute in another.
        FIELD(Cost).AsElement();
        FIELD(Owner);
        FIELD(Inner);
    }
    std::string Name;
    int Cost = 1;
    Ref<SceneObject> Owner;
    std::vector<Pack> Inner;
};

// Lists own prizes through pointers to this base, so an entry may be of a subclass, and the
// virtual destructor lets it be deleted as what it is.
struct Prize {
    virtual ~Prize() = default;
    static void Describe(Fields<Prize>& f) { FIELD(Weight); }
    float Weight = 1;
};

struct GoldPrize : Prize {
    static void Describe(Fields<GoldPrize>& f) {
        f.Base<Prize>();
        FIELD(Amount);
    }
    int Amount = 0;
};

struct Catalogue : DataAsset {
    static void Describe(Fields<Catalogue>& f) {
        f.Base<DataAsset>();
        // Entries are called Pack in the text, where other lists use item.
        FIELD(packs).ItemsNamed("Pack");
        FIELD(prizes);
        // The Tip elements stand directly in the catalogue, without an element around them, and
        // need not be next to each other.
        f.Field("Tip", &Catalogue::tips).Unwrapped();
        FIELD(flags);
        FIELD(bonus);
    }
    // Keeps the count as it was at the moment of the call, to show that the fields are filled
    // before OnLoaded runs.
    void OnLoaded() override { packsWhenLoaded = packs.size(); }

    std::vector<Pack> packs;
    std::vector<std::unique_ptr<Prize>> prizes;
    std::vector<std::string> tips;
    std::vector<bool> flags;
    std::optional<Pack> bonus;
    size_t packsWhenLoaded = 0;
};

struct Bell : Component, IRingable {
    static void Describe(Fields<Bell>& f) {
        f.Base<Component>();
        // Listing the interface as a base is what ties Bell to references of type IRingable.
        f.Base<IRingable>();
        f.Operation<>("Mute", &Bell::Mute);
        // Four operations share one name and differ just in their argument, so the caller's
        // argument has to pick among them.
        f.Operation<int>("Ring", &Bell::Ring);
        f.Operation<const std::string&>("Ring", &Bell::Ring);
        f.Operation<Hand>("Ring", &Bell::Ring);
        f.Operation<SceneObject*>("Ring", &Bell::Ring);
        OPERATION(Deliver);
    }
    // Counts whatever was heard, Mute and Deliver included.
    int Rings() const override { return static_cast<int>(heard.size()); }
    void Mute() { heard.push_back("mute"); }
    void Ring(int times) { heard.push_back("int " + std::to_string(times)); }
    void Ring(const std::string& tune) { heard.push_back("text " + tune); }
    void Ring(Hand hand) { heard.push_back("hand " + FormatValue(hand)); }
    void Ring(SceneObject* by) { heard.push_back("object " + by->Path()); }
    void Deliver(const Pack& pack, std::string_view note) { heard.push_back(pack.Name + " " + std::string(note)); }

    std::vector<std::string> heard;
};

// Has a field of nearly every kind the reader knows here, so that one component can serve most of
// the tests.
struct Stall : Component {
    static void Describe(Fields<Stall>& f) {
        f.Base<Component>();
        FIELD(rate);
        FIELD(hands);
        FIELD(tint);
        FIELD(sees);
        FIELD(fade);
        FIELD(prices);
        FIELD(packs);
        FIELD(prizes);
        FIELD(bell);
        FIELD(other);
        FIELD(catalogue);
        FIELD(onBuy);
    }

    // The tests of failed reads look for this 2, so it must differ from the rates in their texts.
    float rate = 2;
    Flags<Hand> hands;
    Color tint;
    LayerMask sees;
    Curve fade;
    std::vector<int> prices;
    std::vector<Pack> packs;
    std::vector<std::unique_ptr<Prize>> prizes;
    Ref<IRingable> bell;
    Ref<SceneObject> other;
    std::shared_ptr<Catalogue> catalogue;
    Event<int> onBuy;
    // Left out of Describe, so a copy starts again from 0.
    int sold = 0;
};

// Tower and Keeper refer to each other, so one of them has to be named before it is defined.
struct Keeper;

struct Tower : Component {
    struct Floor {
        // The requirement sits in a record inside a list, not in the component, yet errors name
        // the Tower.
        static void Describe(Fields<Floor>& f) { FIELD(door).Required(); }
        Ref<SceneObject> door;
    };
    static void Describe(Fields<Tower>& f) {
        f.Base<Component>();
        FIELD(keeper).Required();
        FIELD(bells).Required();
        FIELD(floors);
        // Not required, so when it is missing it stays empty and nothing is reported.
        FIELD(flag);
    }
    void OnFrame(float) override {
        for (const Floor& floor : floors) floor.door->SetActive(true);
    }

    Ref<Keeper> keeper;
    std::vector<Ref<IRingable>> bells;
    std::vector<Floor> floors;
    Ref<SceneObject> flag;
};

struct Keeper : Component {
    static void Describe(Fields<Keeper>& f) {
        f.Base<Component>();
        FIELD(tower).Required();
    }
    Ref<Tower> tower;
};

// Registers the classes before any test body loads a text. Prize is not among them: an entry that
// names no type becomes the list's own type without it.
struct AuthoredData : testing::Test {
    AuthoredData() {
        ClassRegistry::Add<Bell>();
        ClassRegistry::Add<Stall>();
        ClassRegistry::Add<Tower>();
        ClassRegistry::Add<Keeper>();
        ClassRegistry::Add<GoldPrize>();
        ClassRegistry::Add<Catalogue>();
    }
    TestWorld world;
};

// Shows three ways to write a prize: by its class as the element's name, by a Type attribute, and
// as a plain item, which is a Prize. The two tips stand on either side of the packs to show that
// their order survives.
constexpr const char* kCatalogueText = R"(<Catalogue flags="true false true">
  <Tip>Block early</Tip>
  <packs><Pack Name="Small"><Cost>5</Cost><Inner><item Name="Gift"/></Inner></Pack></packs>
  <Tip>Aim low</Tip>
  <prizes><GoldPrize Amount="7"/><item Type="GoldPrize" Amount="8"/><item Weight="3"/></prizes>
  <bonus Name="Extra"/>
</Catalogue>)";

}  // namespace

TEST_F(AuthoredData, ReadsEveryKindOfField) {
    world.AddFile("data/shop/Winter.asset", kCatalogueText);
    // Bell is named by a path from the Stall's own object and is inactive, and Later comes after
    // Market in the text, so references are looked up once the whole text is loaded.
    auto& stall = *world
                       .Load(R"(
        <object name="Market" layer="UI" position="1 2 3">
          <Stall rate="0.5" hands="Left|Right" tint="#ff000080" sees="Default|UI" fade="0 0, 2 1" prices="5 10"
                 bell="Tower/Bell" other="/Later" catalogue="shop/Winter">
            <packs><item Name="Small" Cost="5" Owner="Tower"/></packs>
          </Stall>
          <object name="Tower"><object name="Bell" active="false"><Bell/></object></object>
        </object>
        <object name="Later"/>)")
                       .Get<Stall>();

    EXPECT_EQ(stall.rate, 0.5f);
    EXPECT_TRUE(stall.hands.Has({Hand::Left, Hand::Right}));
    EXPECT_EQ(Color32::From(stall.tint), (Color32{255, 0, 0, 128}));
    EXPECT_EQ(FormatValue(stall.sees), "Default|UI");
    // The curve is a straight line from 0, 0 to 2, 1, so at 0.5 it has risen by 0.25.
    EXPECT_EQ(stall.fade.Evaluate(0.5f), 0.25f);
    EXPECT_THAT(stall.prices, ElementsAre(5, 10));
    EXPECT_EQ(stall.bell, world.Find("Bell").Get<IRingable>());
    EXPECT_EQ(stall.other, &world.Find("Later"));
    EXPECT_EQ(stall.packs.at(0).Owner, &world.Find("Tower"));
    // Only Market names a layer; its descendant has taken it over.
    EXPECT_EQ(world.Find("Bell").Layer(), Layers::Find("UI"));
    // The same pointer, so the catalogue is shared and not read a second time.
    EXPECT_EQ(stall.catalogue, Assets::Load<Catalogue>("shop/Winter"));
    EXPECT_EQ(stall.catalogue->packsWhenLoaded, 1u);
}

TEST_F(AuthoredData, ACaretLeadsToTheNearestOfThatNameAbove) {
    // Stand lies in Town/Market/Row. The search goes up from there and takes the first match, so
    // Market's Till wins over Town's, and the rest of a path leads down again from the match.
    // Harbour shows that it gets as far as the top of the scene.
    const std::pair<std::string, std::string> cases[] = {
        {"^Till", "Town/Market/Till"},  // not the town's own, nor the one in the lane beside
        {"^Market", "Town/Market"},    {"^Market/Lane/Till", "Town/Market/Lane/Till"},
        {"^Well", "Town/Well"},        {"^Harbour", "Harbour"},
    };
    for (const auto& [path, expected] : cases) {
        SceneObject& town = world.Load(R"(
            <object name="Town"><object name="Till"/><object name="Well"/>
              <object name="Market"><object name="Till"/><object name="Lane"><object name="Till"/></object>
                <object name="Row"><object name="Stand"><Stall other=")" +
                                       path + R"("/></object></object>
              </object>
            </object>
            <object name="Harbour"/>)");
        // Each pass adds another Town to the same world, so Stand is looked up from the town just
        // loaded.
        EXPECT_EQ(town.FindDescendant("Stand")->Get<Stall>()->other->Path(), "/" + expected);
    }
}

TEST_F(AuthoredData, ColoursGoByThePalettesNames) {
    // A slash sets the alpha, 0.2 * 255 = 51. A star scales the colour first: 255, 179 and 71
    // times 0.2 round to 51, 36 and 14.
    const std::pair<std::string, Color32> cases[] = {
        {"Accent", {255, 179, 71, 255}}, {"Accent/0.2", {255, 179, 71, 51}}, {"Accent*0.2/0", {51, 36, 14, 0}}};
    for (const auto& [text, expected] : cases)
        EXPECT_EQ(Color32::From(world.Load("<object><Stall tint='" + text + "'/></object>").Get<Stall>()->tint),
                  expected);
}

TEST_F(AuthoredData, RecordsComeBackFromWhatWasWritten) {
    world.AddFile("data/First.asset", kCatalogueText);
    pugi::xml_document document;
    WriteFields(document.append_child("Catalogue"), Assets::Load<Catalogue>("First").get(), ClassOf<Catalogue>());
    std::ostringstream written;
    document.save(written);
    // A second name makes the next load read the written text and not return the catalogue already
    // loaded.
    world.AddFile("data/Second.asset", written.str());

    const auto read = Assets::Load<Catalogue>("Second");
    EXPECT_THAT(written.str(), HasSubstr("<Cost>5</Cost>"));
    EXPECT_THAT(read->tips, ElementsAre("Block early", "Aim low"));
    EXPECT_THAT(read->flags, ElementsAre(true, false, true));
    EXPECT_EQ(read->packs.at(0).Inner.at(0).Name, "Gift");
    // The cast throws if the entry came back as a plain Prize, so this checks the type as well as
    // the amount.
    EXPECT_EQ(dynamic_cast<GoldPrize&>(*read->prizes.at(1)).Amount, 8);
    EXPECT_EQ(read->prizes.at(2)->Weight, 3);
    EXPECT_EQ(read->bonus.value().Name, "Extra");
}

TEST_F(AuthoredData, AMissingRequiredReferenceIsReportedOnceAndAHiddenStandInTakesItsPlace) {
    world.AddFile("templates/Ruin.template", R"(<object>
        <Tower><bells><item>.</item><item/></bells><floors><item door="."/><item/></floors></Tower>
        <Bell/></object>)");
    world.Load("<template src='Ruin' name='First'/>");
    // A second ruin from the same template, which must not bring the same errors again.
    SceneObject& ruin = Template::Find("Ruin")->Copy();
    world.Step(2);
    EXPECT_THAT(world.TakeErrors(), ElementsAre(HasSubstr("Ruin.template:2: Tower needs keeper"),
                                                HasSubstr("Ruin.template:2: Tower needs bells"),
                                                HasSubstr("Ruin.template:2: Tower needs door")));

    const Tower& tower = *ruin.Get<Tower>();
    EXPECT_EQ(tower.bells.at(0), ruin.Get<IRingable>());
    EXPECT_EQ(tower.bells.at(1)->Rings(), 0);
    // Still inactive, although OnFrame has asked for the door to be active.
    EXPECT_FALSE(tower.floors.at(1).door->IsActiveInHierarchy());
    EXPECT_FALSE(tower.keeper->IsRunning());
    EXPECT_EQ(tower.keeper->tower->keeper, tower.keeper);
    EXPECT_FALSE(tower.flag);
    EXPECT_EQ(ruin.ChildCount(), 0);
}

TEST_F(AuthoredData, ARequiredReferenceMayComeFromALaterChangeAndMayBeLostByOne) {
    world.AddFile("templates/Manned.template", "<object><Keeper tower='.'/><Tower keeper='.'/></object>");
    world.Load(
        "<object><object name='Post'><Tower/><Keeper tower='.'/></object>"
        "<change path='Post'><Tower keeper='.'/></change></object>");
    // The Tower is written without a keeper, but the change further on supplies one, so the check
    // waits until the changes are applied.
    EXPECT_THAT(world.TakeErrors(), ElementsAre());
    world.Load("<template src='Manned'>\n<Tower keeper=''/></template>");
    EXPECT_THAT(world.TakeErrors(), ElementsAre(HasSubstr(":2: Tower needs keeper")));
}

TEST_F(AuthoredData, ASlipIsReportedWithItsLineAndLeavesTheDefault) {
    const std::pair<std::string, std::string> cases[] = {
        {"<Stall\n rat='1'/>", ":3: no such field: rat"},
        {"<Stall rate='fast'/>", ":2: cannot read rate = \"fast\""},
        {"<Stall rate='nan'/>", ":2: cannot read rate"},
        {"<Stall other='Nobody'/>", "no such object: Nobody"},
        {"<Stall other='Twin'/><object name='Twin'/><object name='Twin'/>", "ambiguous"},
        {"<Stall other='^Nobody'/>", "no such object: Nobody"},
        {"<Stall tint='Acent'/>", ":2: cannot read tint"},
        {"<Stall bell='.'/>", "has no"},
        {"<Stall catalogue='Missing'/>", "Catalogue: Missing"},
        {"<Stall><prizes><item Type='Bell'/></prizes></Stall>", "Bell is no"},
        {"<Stall><onBuy><call do='Ring' float='1'/></onBuy></Stall><Bell/>", "no operation Ring"},
        {"<Stall><onBuy><call do='Ring' enum='Middle'/></onBuy></Stall><Bell/>", "no operation Ring"},
        {"<Stall/><Stal/>", ":2: no such class: Stal"},
        {"<Stall/><template src='Nowhere'/>", "no such template: Nowhere"},
        {"<Stall/><object postion='1'/>", "no attribute postion"},
    };
    for (const auto& [text, message] : cases) {
        const auto& stall = *world.Load("<object name='Market'>\n" + text + "</object>").Get<Stall>();
        // Taking the errors also empties the list, so each case must account for exactly one.
        EXPECT_THAT(world.TakeErrors(), ElementsAre(HasSubstr(message))) << text;
        // The Stall itself is kept with its defaults, even when the slip lies in one of its own
        // attributes.
        EXPECT_EQ(stall.rate, 2);
        EXPECT_TRUE(stall.prizes.empty());
    }
}

TEST_F(AuthoredData, EventsChooseTheOverloadByTheirArgument) {
    // The first call gives no argument and so passes on the event's own value. A colon in the
    // target's path names the component on that object, and SetActive is found on the object and
    // not on Bell.
    auto& stall = *world
                       .Load(R"(
        <object name="Market">
          <Stall><onBuy>
            <call on="Bell" do="Ring"/><call on="Bell" do="Ring" int="3"/><call on="Bell" do="Ring" text="Dawn"/>
            <call on="Bell" do="Ring" enum="Right"/><call on="Bell:Bell" do="Ring" object="."/><call on="Bell" do="Mute"/>
            <call on="Bell" do="SetActive" bool="false"/>
          </onBuy></Stall>
          <object name="Bell"><Bell/></object>
        </object>)")
                       .Get<Stall>();
    auto& bell = world.Get<Bell>("Bell");
    stall.onBuy.Listen(bell, [&](int) { bell.heard.push_back("listener"); });

    stall.onBuy.Emit(9);
    // Calls run in the order written and the listener after them, even though the last call has
    // just made its object inactive.
    EXPECT_THAT(bell.heard,
                ElementsAre("int 9", "int 3", "text Dawn", "hand Right", "object /Market", "mute", "listener"));
    EXPECT_FALSE(bell.Object().IsActive());

    // Send returns how many took the message. It reaches the bell although its object is inactive.
    EXPECT_EQ(bell.Object().Send("Deliver", {Argument::Of(Pack{.Name = "Small"}), "paid"}), 1);
    EXPECT_EQ(bell.heard.back(), "Small paid");
    // A number cannot stand in for a Pack, so the operation is passed over and nothing is called.
    EXPECT_EQ(bell.Object().Send("Deliver", {1, "paid"}), 0);

    bell.Object().DestroyNow();
    world.Step();
    // The target of the calls is gone by now; the event must cope with that and drop the listener
    // that belonged to the bell.
    stall.onBuy.Emit(1);
    EXPECT_FALSE(stall.onBuy.HasListeners());
}

TEST_F(AuthoredData, ACopyTakesPresentValuesAndPointsIntoItself) {
    SceneObject& market = world.Load(R"(
        <object name="Market">
          <Stall bell="Bell" other="/Outside">
            <packs><item><Inner><item Owner="Bell"/></Inner></item></packs>
            <prizes><GoldPrize Amount="7"/></prizes>
            <onBuy><call on="Bell" do="Ring" object="Bell"/></onBuy>
          </Stall>
          <object name="Bell"><Bell/></object>
        </object>
        <object name="Outside"/>)");
    auto& original = *market.Get<Stall>();
    // Both are changed after loading, to tell present values from authored ones: rate is a
    // described field and goes along, sold is not and stays behind.
    original.rate = 5;
    original.sold = 4;
    original.onBuy.Listen(original, [](int) { FAIL() << "a listener travelled"; });

    Stall& copy = CopyOf(original, {.parent = &world.Find("Outside")});
    // Must ring the copy's bell alone and hand it the copy's bell, since target and argument both
    // lay inside what was copied.
    copy.onBuy.Emit(0);

    EXPECT_EQ(copy.rate, 5);
    EXPECT_EQ(copy.sold, 0);
    EXPECT_EQ(copy.bell->Rings(), 1);
    EXPECT_EQ(original.bell->Rings(), 0);
    EXPECT_THAT(copy.Object().GetBelow<Bell>()->heard, ElementsAre("object /Outside/Market/Bell"));
    // The reference sits in a pack within a pack and is still turned to the copy's own Bell.
    EXPECT_EQ(copy.packs.at(0).Inner.at(0).Owner, copy.Object().FindChild("Bell"));
    // Outside is not part of what was copied, so this reference stays as it was.
    EXPECT_EQ(copy.other, original.other);
    EXPECT_EQ(dynamic_cast<GoldPrize&>(*copy.prizes.at(0)).Amount, 7);
}

TEST_F(AuthoredData, TemplatesHoldTemplatesAndAreChangedAtAnyDepth) {
    // In a template a leading slash starts at the template's own root, so each booth gets its own
    // Tower. The at sign names a part of another template.
    world.AddFile("templates/Booth.template", R"(
        <object><Stall rate="3" bell="/Tower" other="@Sign#Post"/><object name="Tower"><Bell/></object></object>)");
    world.AddFile("templates/Sign.template", R"(<object><object name="Post"/></object>)");
    world.AddFile("templates/Row.template", R"(
        <object><template src="Booth" name="A"/><template src="Booth" name="B"><Stall prices="1"/></template></object>)");
    // B is altered at three depths: Booth says rate 3, Row adds the price, and Street sets rate 4
    // and adds a Bell without losing that price.
    world.Load(R"(
        <template src="Row" name="Street">
          <change path="B"><Stall rate="4" other="/Street/A"/><Bell/></change>
          <change path="B/Tower" active="false"><object name="Flag"/></change>
        </template>)");

    const auto& a = world.Get<Stall>("Street/A");
    const auto& b = world.Get<Stall>("Street/B");
    EXPECT_EQ(a.rate, 3);
    // This is the object within the template itself, not a copy of it in the scene.
    EXPECT_EQ(a.other, Template::Find("Sign")->FindChild("Post"));
    EXPECT_EQ(b.rate, 4);
    EXPECT_THAT(b.prices, ElementsAre(1));
    EXPECT_EQ(b.other, &a.Object());
    EXPECT_EQ(b.bell, &world.Get<Bell>("B/Tower"));
    EXPECT_TRUE(b.Object().Get<Bell>());
    // Flag is active in itself but was added below a Tower that the same change makes inactive.
    EXPECT_FALSE(world.Find("B/Tower/Flag").IsActiveInHierarchy());
    // Changes in the scene belong to that one copy and leave the template as it was.
    EXPECT_EQ(Template::Find("Row")->FindChild("B")->Get<Stall>()->rate, 3);
}

TEST_F(AuthoredData, AVariantIsRebuiltOnAnotherBase) {
    world.AddFile("templates/Hut.template", R"(<object><object name="Tower"/></object>)");
    world.AddFile("templates/Hall.template", R"(<object><object name="Tower"/><object name="Cellar"/></object>)");
    world.AddFile("templates/Shop.template", R"(
        <template src="Hut" name="Shop"><Stall rate="3" bell="Tower"/><change path="Tower"><Bell/></change></template>)");
    // Takes what Shop changes about Hut and applies it to Hall, so Market has the Stall and the
    // Bell on its Tower as well as Hall's Cellar.
    world.AddFile("templates/Market.template", R"(<rebuild src="Shop" on="Hall" name="Market"/>)");
    world.AddFile("templates/Ruin.template", R"(<rebuild src="Hut" on="Hall"/>)");
    world.Load(R"(<template src="Market"/>)");

    EXPECT_EQ(world.Get<Stall>("Market").bell, &world.Get<Bell>("Market/Tower"));
    EXPECT_TRUE(world.Find("Market").FindChild("Cellar"));
    EXPECT_FALSE(Template::Find("Shop")->FindChild("Cellar"));

    // Hut is a plain object with no base of its own, so there are no changes to carry over and no
    // template results.
    EXPECT_FALSE(Template::Find("Ruin"));
    EXPECT_THAT(world.TakeErrors(), ElementsAre(HasSubstr("Ruin.template:1: no such variant: Hut")));
}

// Adds no fields, so that it differs from Bell in its type alone.
struct LoudBell : Bell {
    static void Describe(Fields<LoudBell>& f) { f.Base<Bell>(); }
};

struct Heavy {
    virtual ~Heavy() = default;
    double weight[4] = {};  // so that the Stall does not lie at the start of the whole
};

// A pointer to the Stall part differs from one to the whole, so reading or copying a field through
// the wrong one would miss its place in memory.
struct CornerStall : Heavy, Stall {
    static void Describe(Fields<CornerStall>& f) {
        f.Base<Stall>();
        FIELD(windows);
    }
    int windows = 0;
};

TEST_F(AuthoredData, ASubclassTakesThePlaceOfATemplatesComponentWithItsValuesAndReferences) {
    ClassRegistry::Add<LoudBell>();
    ClassRegistry::Add<CornerStall>();
    world.AddFile("templates/Booth.template", R"(
        <object>
          <Stall rate="3" bell="/Tower"><onBuy><call on="/Tower" do="Mute"/></onBuy></Stall>
          <object name="Tower"><Bell/></object>
        </object>)");
    // The Stall is changed first and then replaced by its subclass, so the values to carry over
    // come from the template and from the change before it.
    world.Load(R"(
        <template src="Booth" name="Corner">
          <Stall prices="7"/>
          <CornerStall windows="2"/>
          <change path="Tower"><LoudBell/></change>
        </template>)");

    auto& stall = world.Get<CornerStall>("Corner");
    const auto& bell = world.Get<LoudBell>("Tower");
    // One component on each object: the subclass has replaced the template's component and not
    // joined it.
    EXPECT_EQ(stall.Object().Components().size() + bell.Object().Components().size(), 2u);
    EXPECT_EQ(stall.rate, 3);
    EXPECT_THAT(stall.prices, ElementsAre(7));
    EXPECT_EQ(stall.windows, 2);
    // The template's references meant the Bell that was replaced, so both this one and the target
    // of the call must now lead to the LoudBell.
    EXPECT_EQ(stall.bell, &bell);
    EXPECT_EQ(stall.onBuy.Calls().at(0).target, &bell);
    EXPECT_FALSE(Template::Find("Booth")->Get<CornerStall>());
}

TEST_F(AuthoredData, ATemplateThatHoldsItselfIsReported) {
    world.AddFile("templates/Loop.template", R"(<object><template src="Loop"/></object>)");
    world.Load(R"(<template src="Loop"/>)");
    // Other errors may come with this one, so it just has to be among them; that the load returns
    // at all shows that the nesting is cut off.
    EXPECT_THAT(world.TakeErrors(), testing::Contains(HasSubstr("Loop.template needs itself")));
}
