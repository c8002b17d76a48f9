/*
 * Steps tweeners, sequencers and small animation components frame by frame and compares the
 * recorded values with exact lists. Components are built from markup in a test world, moved on by
 * the fixture and read after each frame, so a list shows when a value changes as well as what it
 * becomes. The time scale is a shared setting that several tests put to 0, to tell what follows
 * the real clock from what follows game time. Effects outside the tweeners, such as particles,
 * sounds, layout and clip events, are read from the engine objects they act on.
 */
#include <gmock/gmock.h>

#include "engine/animation/ClipPlayer.h"
#include "engine/animation/MorphRenderer.h"
#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutElements.h"
#include "engine/canvas/LayoutGroups.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/Time.h"
#include "engine/data/ClassRegistry.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Template.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/animation/AnimationEvents.h"
#include "game/foundation/runtime/animation/ParticleHelpers.h"
#include "game/foundation/runtime/animation/SmallMotions.h"
#include "game/foundation/runtime/animation/ZRKeyframeAnim.h"
#include "game/foundation/runtime/tweeners/ZRBaseTweener.h"
#include "game/foundation/runtime/tweeners/ZRTweenSequencer.h"
#include "game/foundation/runtime/tweeners/ZRTweens.h"
#include "game/foundation/runtime/tweeners/ZRValueTweener.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRAudioBank.h"
#include "tests/support/TestWorld.h"

namespace tweener_test {

using testing::ElementsAre;

// The smallest tweener, which only keeps the last value applied. It starts at -1 so that a dial
// never applied can be told from one applied at 0.
struct Dial : ZRTweener {
    static void Describe(Fields<Dial>& f) { f.Base<ZRTweener>(); }
    void ApplyValue() override { shown = m_fValue; }
    float shown = -1;
};

// Its frames last an eighth of a second, which adds up exactly.
struct Tweeners : testing::Test {
    Tweeners() {
        ClassRegistry::Add<Dial>("Dial");
        // The result is dropped; the clock is read only for the effect of the call, before the
        // first frame is stepped.
        RealTime::time();
    }
    void Step(int frames = 1) {
        for (int i = 0; i < frames; ++i) world.GetEngine().Step(0.125f);
    }
    template <class Read>
    std::vector<float> Record(int frames, Read read) {
        std::vector<float> values;
        // Steps before it reads, so the first entry is the value after one frame and the starting
        // value is never recorded.
        for (int i = 0; i < frames; ++i) Step(), values.push_back(read());
        return values;
    }
    template <class T>
    T& Make(const std::string& components) {
        // The rect starts at x = 10, which later position checks count on. Objects made earlier
        // stay in the world and go on running.
        return *world.Load("<object rect='center 10 0 100 100'>" + components + "</object>").Get<T>();
    }

    TestWorld world;
};

TEST_F(Tweeners, AStateDrivenOneGoesInWaitsAndComesOutOrEnds) {
    // At speed 4 a frame moves the value by 0.5, and the wait of 0.25 s lasts two frames. Without
    // looping the value does not hold at 1 after the wait but rests at -0.5, one step below its
    // start.
    const std::pair<const char*, std::vector<float>> cases[] = {
        {"", {0.5f, 1, 1, 1, 0.5f, 0, 0, 0, 0.5f}},
        {"m_fromValue='1' m_toValue='0'", {0.5f, 0, 0, 0, 0.5f, 1, 1, 1, 0.5f}},
        {"m_looping='false'", {0.5f, 1, 1, 1, -0.5f, -0.5f, -0.5f, -0.5f, -0.5f}},
        {"m_playOnAwake='false'", {0, 0, 0, 0, 0, 0, 0, 0, 0}},
    };
    for (const auto& [fields, values] : cases) {
        auto& tweener = Make<ZRBaseFromToValueTweener>(
            std::string("<ZRBaseFromToValueTweener m_speed='4' m_waitTime='0.25' ") + fields + "/>");
        EXPECT_EQ(Record(9, [&] { return tweener.CurrentValue(); }), values) << fields;
    }
}

TEST_F(Tweeners, APositionTweenerArrivesAndPutsItsObjectBackWhenHidden) {
    SceneObject& object = world.Load(R"(<object position="1 0 0">
        <ZRPositionTweener m_toPosition="3 0 0" m_speed="8" m_smoothTween="false" m_playOnAwake="false"/></object>)");
    auto& tweener = *object.Get<ZRPositionTweener>();
    tweener.SetReverse(true);  // refused: it loops
    tweener.StartTweening();
    // Speed 8 moves it one unit a frame, from 1 to 3 in two frames. Had the reversal been
    // accepted, it would not have begun with 2.
    EXPECT_THAT(Record(3, [&] { return object.Position().x; }), ElementsAre(2, 3, 3));
    EXPECT_EQ(tweener.GetState(), ZRBaseTweener::State::Wait);
    object.SetActive(false);
    EXPECT_EQ(object.Position().x, 1);
}

TEST_F(Tweeners, AValueTweenerEndsByItsFlagsAlsoWhilePaused) {
    // At 0.5 a frame, a loop without bounce jumps to 0 on the frame that would show 1, while one
    // with bounce shows 1 and turns back. A bounce without a loop holds at 1 like the plain case
    // but stays active.
    const struct {
        bool loop, bounce;
        std::vector<float> values;
        bool active;
    } cases[] = {
        {false, false, {0.5f, 1, 1, 1, 1}, false},
        {false, true, {0.5f, 1, 1, 1, 1}, true},
        {true, false, {0.5f, 0, 0.5f, 0, 0.5f}, true},
        {true, true, {0.5f, 1, 0.5f, 0, 0.5f}, true},
    };
    Time::SetScale(0);
    // This frame runs with the scale at 0, so it has real time but no game time to offer.
    Step();
    for (const auto& c : cases) {
        ZRValueTweener tweener(4, c.loop, c.bounce);
        tweener.Start();
        // Asks for game time and so must add nothing; if it counted the real frame, the lists
        // would begin at 1 and not at 0.5.
        tweener.Update(false);
        EXPECT_EQ(Record(5, [&] { return tweener.Update(true), tweener.GetValue(); }), c.values);
        EXPECT_EQ(tweener.IsActive(), c.active);
    }
}

TEST_F(Tweeners, GroupsFadeInTurnAndHoldAfterFadingIn) {
    world.Load(R"(<object><ZRMultipleUIFadeTweener FadeSpeed="4" m_WaitTime="0.125"><m_UIElementListToFade>
          <item m_transformList="A"/><item m_transformList="B"/></m_UIElementListToFade></ZRMultipleUIFadeTweener>
        <object name="A" rect="fill"><Image/></object><object name="B" rect="fill"><Image/></object></object>)");
    // The difference tells the phases apart: 1 means only A is visible, -1 only B, and 0 neither.
    const auto aMinusB = [&] { return world.Get<Image>("A").RendererAlpha() - world.Get<Image>("B").RendererAlpha(); };
    // A fades out fully before B fades in, 0.5 a frame. The pause of one frame shows as the
    // repeated -1; there is none at 0, between fading out and fading in.
    EXPECT_THAT(Record(9, aMinusB), ElementsAre(0.5f, 0, -0.5f, -1, -1, -0.5f, 0, 0.5f, 1));
}

TEST_F(Tweeners, ASequencerWaitsThenDelaysThenStartsOneAFrame) {
    auto& sequencer = *world
                           .Load(R"(<object>
          <ZRTweenSequencer><m_tweenerSequence>
            <item tweener="A" waitUntilComplete="true" delayAfter="0.25"/><item tweener="B"/><item tweener="C"/>
          </m_tweenerSequence></ZRTweenSequencer>
          <object name="A"><Dial duration="0.25"/></object><object name="B"><Dial duration="0"/></object>
          <object name="C"><Dial duration="0.25"/></object></object>)")
                           .Get<ZRTweenSequencer>();
    Time::SetScale(0);
    sequencer.Play(true);
    const auto sum = [&] {
        return world.Get<Dial>("A").shown + world.Get<Dial>("B").shown + world.Get<Dial>("C").shown;
    };
    // The first sum of 0.5 shows that B and C were set to 0 when play began. A ends in the second
    // frame, its delay runs through the third, B jumps to 1 in the fourth because its duration is
    // 0, and C starts one frame later and ends in the sixth.
    EXPECT_THAT(Record(6, sum), ElementsAre(0.5f, 1, 1, 2, 2.5f, 3));
    EXPECT_FALSE(world.Get<Dial>("A").IsEnabled());
    // All values are final by now, but the sequencer needs one more frame to notice that its last
    // entry is done.
    EXPECT_TRUE(sequencer.IsTweening());
    Step();
    EXPECT_FALSE(sequencer.IsTweening());
    sequencer.Reset();
    EXPECT_EQ(sum(), 0);
}

TEST_F(Tweeners, ATimedOneStartsLoopsAndIsCappedAsAuthored) {
    // By default a frame adds 0.25. Loop shows 0 in place of 1, and PingPong shows 0.75 twice, so
    // neither shows 1 at this frame length. The cap limits progress and not seconds, since a frame
    // is already 0.125 s long and yet advances only by 0.125. A curve's value is returned as it
    // is, even above 1.
    const std::pair<const char*, std::vector<float>> cases[] = {
        {"", {0.25f, 0.5f, 0.75f, 1, 1, 1, 1}},
        {"startType='Manual'", {0, 0, 0, 0, 0, 0, 0}},
        {"delay='0.25'", {0, 0, 0.25f, 0.5f, 0.75f, 1, 1}},
        {"loop='Loop'", {0.25f, 0.5f, 0.75f, 0, 0.25f, 0.5f, 0.75f}},
        {"loop='Loop' loopDelay='true' delay='0.125'", {0, 0.25f, 0.5f, 0.75f, 0, 0, 0.25f}},
        {"loop='PingPong'", {0.25f, 0.5f, 0.75f, 0.75f, 0.5f, 0.25f, 0}},
        {"deltaCap='0.125'", {0.125f, 0.25f, 0.375f, 0.5f, 0.625f, 0.75f, 0.875f}},
        {"m_animCurve='0 0, 0.5 2, 1 0'", {1, 2, 1, 0, 0, 0, 0}},
    };
    for (const auto& [fields, values] : cases) {
        auto& tween = Make<ZRTweenRect>(std::string("<ZRTweenRect ") + fields + "/>");
        EXPECT_EQ(Record(7, [&] { return tween.GetTweenValue(); }), values) << fields;
    }
}

TEST_F(Tweeners, SomeKeepInStepWithTheClockOrWithAnother) {
    // Sixty days are 5184000 s, where a float can only count in half seconds. The eighths below
    // survive only if the clock keeps finer time. It is also a whole number of loops, so the phase
    // starts at 0.
    world.GetEngine().Step(60 * 24 * 3600);  // the game was left open
    auto& early = Make<ZRTweenRect>("<ZRTweenRect startType='Boot' loop='Loop' duration='1' useRealtime='true'/>");
    Step(3);
    auto& late = Make<ZRTweenRect>(
        "<ZRTweenRect startType='Boot' loop='Loop' duration='1' useRealtime='true'/>"
        "<ZRTweenAlpha syncWith='.:ZRTweenRect' duration='9'/><CanvasGroup/>");
    Step(2);
    // Five frames have passed since the long step, but the second tween has lived through only two
    // of them. Both read 0.625 because their phase comes from the clock and not from their own
    // start.
    EXPECT_EQ(early.GetRawValue(), 0.625f);
    EXPECT_EQ(late.GetRawValue(), 0.625f);
    // The alpha follows the progress of the rect tween on the same object, so its own duration of
    // 9 has no say.
    EXPECT_EQ(late.Object().Get<CanvasGroup>()->Alpha(), 0.625f);
}

TEST_F(Tweeners, TriggersAndTheFinishCallbackComeOnceAPlay) {
    auto& tween = Make<ZRTweenRect>(R"(
        <ZRTweenRect><m_triggerPFX><item AtProgress="0.5" m_particleSystem="."/></m_triggerPFX></ZRTweenRect>
        <ParticleEmitter playOnEnable="false" duration="0.1" life="9"><bursts><item count="1"/></bursts></ParticleEmitter>)");
    int finishes = 0;
    tween.OnTweenFinish = [&] { ++finishes; };
    const auto particles = [&] { return static_cast<float>(tween.Object().Get<ParticleEmitter>()->ParticleCount()); };
    // Progress reaches 0.5 in the second frame and fires the burst. The particle lives for nine
    // seconds, so the count adds up across both plays.
    EXPECT_THAT(Record(5, particles), ElementsAre(0, 1, 1, 1, 1));
    tween.SetEnabled(false);
    tween.SetEnabled(true);
    EXPECT_THAT(Record(5, particles), ElementsAre(1, 2, 2, 2, 2));
    // Enabling again starts a second play, which also runs to its end within five frames, yet the
    // callback is not called again: the first finish uses it up.
    EXPECT_EQ(finishes, 1);
}

TEST_F(Tweeners, OnlyPlacesFollowACurveThatOvershoots) {
    // The curve is a constant 2, twice the way to the end. Alpha, fill and layout sizes stop at
    // their end values, while position, scale and rotation go past them.
    auto& rect = Make<UIRect>(R"(<Image color="#ff0000"/><LayoutElement minHeight="7"/>
        <ZRTweenAlpha endAlpha="0.5" m_animCurve="0 2"/><ZRTweenFillImage endFill="0.25" m_animCurve="0 2"/>
        <ZRTweenPosition endOffset="5 0 0" m_animCurve="0 2"/><ZRTweenScale m_animCurve="0 2"/>
        <ZRTweenRotation m_endRotation="45" m_animCurve="0 2"/>
        <ZRTweenLayout m_animCurve="0 2"><MinWidth EndValue="30"/></ZRTweenLayout>)");
    Step();
    SceneObject& object = rect.Object();
    EXPECT_EQ(object.Get<Image>()->GetColor(), (Color{1, 0, 0, 0.5f}));
    EXPECT_EQ(object.Get<Image>()->FillAmount(), 0.25f);
    EXPECT_EQ(object.Get<LayoutElement>()->MinWidth(), 30);
    // Only MinWidth is authored in the layout tween, so the minimum height has to stay as it was.
    EXPECT_EQ(object.Get<LayoutElement>()->MinHeight(), 7);
    // The start of 10 plus twice the offset of 5.
    EXPECT_EQ(rect.AnchoredPosition(), Vec2(20, 0));
    EXPECT_EQ(object.LocalScale(), Vec3(2));
    EXPECT_NEAR(object.LocalEuler().z, 270, 1e-3f);
}

TEST_F(Tweeners, ARowSpreadsOutAsFarAsItsFinishAndNoFurther) {
    auto& row = Make<UIRect>(R"(<HorizontalLayout/>
        <ZRTweenSpacing startType="WhenEnabled" duration="0.5" StartSpacing="4" FinishSpacing="12" m_animCurve="0 0, 1 2"/>
        <object name="A" rect="center 10 10"/><object name="B" rect="center 10 10"/>)");
    const auto gap = [&] {
        // Positions follow the spacing only after a layout pass, so one is forced before
        // measuring. The 10 taken off is the width of a child.
        Layout::Force(row.Object());
        return world.Find("B").LocalPosition().x - world.Find("A").LocalPosition().x - 10;
    };
    // After one frame the curve gives 0.5, so the gap is 4 + 0.5 * 8 = 8. From the third frame on
    // it exceeds 1, but the spacing stays at 12.
    EXPECT_THAT(Record(4, gap), ElementsAre(8, 12, 12, 12));
}

TEST_F(Tweeners, AnEmitterTakesItsTweenedRateBeforeItsFirstParticle) {
    auto& emitter = Make<ParticleEmitter>(R"(<ParticleEmitter rate="800" life="9"/>
        <ZRTweenEmission startType="FirstFrame" delay="0.25" duration="0.25" m_baseEmissionRate="16"
                         m_animCurve="0 0, 1 1"/>)");
    // Checked before any frame is stepped: at the authored rate of 800 the first eighth of a
    // second alone would throw out about a hundred particles.
    EXPECT_EQ(emitter.rate, 0);
    Step();
    EXPECT_EQ(emitter.ParticleCount(), 0);
    Step(5);
    // Six frames make 0.75 s, which covers both the delay and the duration, so the rate has
    // reached its base of 16.
    EXPECT_EQ(emitter.rate, 16);
    EXPECT_GT(emitter.ParticleCount(), 0);
}

TEST_F(Tweeners, ClipsAndParticlesCanGoOnWhilePaused) {
    world.AddFile("animations/Slide.clip", R"(<clip length="1"><track scale="0: 1; 1 Linear: 9"/></clip>)");
    SceneObject& object = world.Load(R"(<object><ClipPlayer clip="Slide"/><ZRAnimationIgnoreTimescale/>
        <ParticleEmitter playOnEnable="false" duration="0.1" life="0.3"><bursts><item count="3"/></bursts></ParticleEmitter>
        <ZRPauseFriendlyParticleSystem/></object>)");
    Time::SetScale(0);
    auto& sparks = *object.Get<ZRPauseFriendlyParticleSystem>();
    sparks.Play();
    EXPECT_TRUE(sparks.IsPlaying());
    Step(4);
    EXPECT_FALSE(sparks.IsPlaying());
    // Half a second into a linear track from 1 to 9 gives 5. In the same time the sparks are over,
    // with 0.1 s of emission and 0.3 s of life.
    EXPECT_FLOAT_EQ(object.LocalScale().x, 5);
}

TEST_F(Tweeners, EmissionIsHeldBackAfterEachEnabling) {
    auto& emitter = Make<ParticleEmitter>(R"(<ParticleEmitter/><ZRDelayParticleEmission m_particleSystems="."/>)");
    for (int round = 0; round < 2; ++round) {
        // Emission comes on in the third frame. The second round shows that switching the object
        // off and on starts the delay again.
        EXPECT_THAT(Record(4, [&] { return emitter.emitting ? 1.f : 0.f; }), ElementsAre(0, 0, 1, 1));
        emitter.Object().SetActive(false);
        emitter.Object().SetActive(true);
    }
}

TEST_F(Tweeners, AClipsEventsReachTheirReceivers) {
    world.AddFile("animations/Burst.clip", R"(<clip length="0.5" wrap="Loop">
        <event at="0.1" do="ActivateVFX" int="0"/><event at="0.2" do="OnAnimFinishedEvent" int="7"/></clip>)");
    SceneObject& object = world.Load(R"(<object><ClipPlayer clip="Burst"/><ZRAnimationEventTrigger m_VFX="Flash"/>
        <ZRAnimationFinishedEvent/><object name="Flash" active="false"/></object>)");
    std::vector<int> finishes;
    object.Get<ZRAnimationFinishedEvent>()->SetFinishedCallback([&](int value) { finishes.push_back(value); }, true);
    // One and a half seconds take the looping clip past its finish event three times, but the
    // callback set with true is called only once.
    Step(12);
    EXPECT_TRUE(world.Find("Flash").IsActive());
    EXPECT_THAT(finishes, ElementsAre(7));
    // The list has a single entry, so index 1 is out of range and must end in a logged error.
    object.Send("ActivateVFX", {1});
    EXPECT_THAT(world.TakeErrors(), ElementsAre(testing::HasSubstr("entry 1 of m_VFX")));
}

TEST_F(Tweeners, TheBakedTrooperLoopsBothWaysAndDiesOnHisBack) {
    SceneObject& trooper = Template::Find("units/Trooper")->Copy();
    auto& anim = *trooper.Get<ZRKeyframeAnim>();
    const auto& renderer = *trooper.Get<MorphRenderer>();
    const auto shown = [&] { return renderer.mesh->AssetName() + ">" + renderer.nextMesh->AssetName(); };
    EXPECT_EQ(anim.FindClip("dance"), -1);

    anim.Play(anim.FindClip("run"));  // eight keyframes of 0.08 s
    Step(6);
    // Six frames are 0.75 s and one round lasts 0.64 s. The 0.11 s left over are 1.375 keyframes,
    // hence run_1 blended by 0.375 towards run_2.
    EXPECT_EQ(shown(), "run_1>run_2");
    EXPECT_NEAR(renderer.blend, 0.375f, 1e-4f);
    anim.Play(anim.FindClip("run"), true);
    Step(8 + 1);  // from one second to below zero
    // One second minus nine frames is -0.125 s, or -1.5625 keyframes. Wrapped round the eight,
    // that is 6.4375, between run_6 and run_7.
    EXPECT_EQ(shown(), "run_6>run_7");

    anim.Play(anim.FindClip("shoot"));
    EXPECT_GT(anim.GetTrackedBoneTransform(anim.FindTrackedBone("muzzle")).vPos.z, 0.8f);

    anim.Play(anim.FindClip("die"));
    Step(7);
    EXPECT_TRUE(anim.IsPlaying());
    Step();
    EXPECT_FALSE(anim.IsPlaying());
    // A clip that has ended shows its last keyframe on both sides of the blend, so it stays still
    // and does not drift back towards the first.
    EXPECT_EQ(shown(), "die_7>die_7");
    EXPECT_LT(renderer.mesh->GetBounds().Max().y, 0.9f);
}

TEST_F(Tweeners, ASequenceThatListsItselfCanStillBeSkippedAndReset) {
    // The dot names the object that holds the sequencer itself. If Skip or Reset were passed on to
    // it without a guard, the call would never return.
    auto& dial = Make<Dial>(R"(<ZRTweenSequencer><m_tweenerSequence><item tweener="."/></m_tweenerSequence>
        </ZRTweenSequencer><Dial/>)");
    auto& sequencer = *dial.Object().Get<ZRTweenSequencer>();
    sequencer.Skip();
    EXPECT_EQ(sequencer.GetTweenValue(), 1);
    sequencer.Reset();
    EXPECT_EQ(sequencer.GetTweenValue(), 0);
}

TEST_F(Tweeners, AFlipBookTurnsOnePageAFrameAtMostAndKeepsTheRestOfItsTime) {
    const auto& image = Make<Image>(R"(<Image/>
        <ZRAnimatingSprite m_sprites="TextSprites#0 TextSprites#1 TextSprites#2" m_intervalValue="0.125"/>)");
    // The interval is 0.125 s and no sprite is set before the first turn. After 0.4 s one page
    // turns and 0.275 s are kept, which pay for the next two turns in very short frames. The 0.055
    // s left at the end are too little for another.
    const std::pair<float, const char*> frames[] = {{0.1f, ""}, {0.3f, "1"}, {0.01f, "2"}, {0.01f, "0"}, {0.01f, "0"}};
    for (const auto& [seconds, page] : frames) {
        world.GetEngine().Step(seconds);
        EXPECT_EQ(image.GetSprite(), *page ? Assets::Load<Sprite>(std::string("TextSprites#") + page) : nullptr)
            << page;
    }
}

TEST_F(Tweeners, IdleMotionsBreatheAndSpinInGameTime) {
    SceneObject& object = world.Load(R"(<object><ZRPulseObject/><ZRRotateObject m_rotSpeed="40"/></object>)");
    const float startAngle = object.LocalEuler().z;
    const auto [least, most] = std::ranges::minmax(Record(16, [&] { return object.LocalScale().x; }));
    EXPECT_NEAR(least, 0.9f, 0.005f);
    EXPECT_NEAR(most, 1, 0.005f);
    Time::SetScale(0);
    Step(4);
    // Two seconds at 40 degrees each make 80. The four frames stepped at scale 0 must add nothing,
    // or it would be 100.
    EXPECT_NEAR(Math::DeltaAngle(startAngle, object.LocalEuler().z), 80, 0.01f);
}

TEST_F(Tweeners, TriggersAndFootfallsAreHeard) {
    world.AddFile("data/Cues.asset", R"(<ZRAudioBank m_AudioBankName="Cues"><m_Sounds>
        <item ID="Chime" Sounds="sample/EngineLoop"/>
        <item ID="Step" Sounds="sample/EngineLoop"/></m_Sounds></ZRAudioBank>)");
    world.Load("<template src='audio/Audio'/>");
    ZRAudio::LoadAudioBank(Assets::Load<ZRAudioBank>("Cues"));
    const auto heard = [] { return static_cast<float>(Audio::Instance().PlayingSources().size()); };
    Step();
    // Other sources may already be playing, so the checks count only what is added to this number.
    const float before = heard();

    Make<ZRTweenRect>(
        R"(<ZRTweenRect><m_triggerSFX><item AtProgress="0.5" m_clipID="Cues_Chime"/></m_triggerSFX></ZRTweenRect>)");
    // The sound is addressed by the bank's name and its own ID, joined by an underscore. It starts
    // in the second frame, when progress reaches 0.5.
    EXPECT_THAT(Record(3, [&] { return heard() - before; }), ElementsAre(0, 1, 1));

    auto& anim = *Template::Find("units/Trooper")->Copy().Get<ZRKeyframeAnim>();
    anim.m_FootstepAudioID = "Cues_Step";
    anim.Play(anim.FindClip("idle"));
    // Still only the chime: standing idle makes no footsteps. Running adds its sound at once,
    // within Play and without a frame being stepped.
    EXPECT_EQ(heard() - before, 1);
    anim.Play(anim.FindClip("run"));
    EXPECT_EQ(heard() - before, 2);
}

}  // namespace tweener_test
