#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class ZRRecommendedActivityHolder;
enum class FeatureAccess;

// One card of the home screen's carousel: something that is worth doing now. A subclass says when it wants to be shown
// and what a tap does; after a tap that changes what should be shown, it asks its holder to evaluate again.
class ZRRecommendedActivityBase : public Component {
public:
    enum class eMoveToPosition { CENTRE, LEFT, RIGHT };
    enum class eArbitraryProgressCondition {
        None,
        NOT_IN_USE,
        ChapterGateInterventionPending,
        PatrolsIntroInterventionPending,
        ObjectivesIntroInterventionPending,
        MonthlyPassSubscribed,
    };
    friend ENUM_NAMES(eArbitraryProgressCondition, None, NOT_IN_USE, ChapterGateInterventionPending,
                      PatrolsIntroInterventionPending, ObjectivesIntroInterventionPending, MonthlyPassSubscribed);
    using Order = std::function<bool(const ZRRecommendedActivityBase*, const ZRRecommendedActivityBase*)>;

    static void Describe(Fields<ZRRecommendedActivityBase>& f);
    static Order SortByPriority();

    virtual int CompareTo(const ZRRecommendedActivityBase& obj) const;  // -1, 0 or 1, by priority
    virtual void Refresh() {}                                           // at every evaluation, before the rest
    virtual bool CheckWantsToBeShown() = 0;
    virtual void OnAboutToShow() {}
    virtual void ActivitySelected() = 0;
    virtual void CalculatePriority() { m_CurrentPriority = m_StandardPriority; }
    virtual std::string GetAnalyticsName() const { return FriendlyName(); }

    void InitIfRequired();
    void SetActivityHolder(ZRRecommendedActivityHolder* holder);
    std::string FriendlyName() const;

    int GetPriority() const { return m_MustShow ? -1 : m_CurrentPriority; }  // lower comes first
    bool GetMustShow() const { return m_MustShow; }
    bool GetIsBlocker() const { return m_CarouselBlocker; }
    bool GetShouldHighlight() const { return m_ShowHighlight; }
    bool ActivityWantsToBeShown();
    static bool FeatureWasJustUnlocked(FeatureAccess feature);  // its level is open, and has never been played

    void HideActivity();
    void ShowActivity(bool setup);
    void BringToFront();
    void SetToPosition(eMoveToPosition position) { MoveToFraction(position, position, 0, 0); }
    void MoveBy(Vec3 offset);
    void MoveToFraction(eMoveToPosition from, eMoveToPosition to, float progress, float extraPadding);
    void MoveToPosition(float relativePosition);

protected:
    Ref<SceneObject> m_ControlledObject;  // none: its own
    bool m_CarouselBlocker = false;       // the carousel stays on it
    bool m_ShowHighlight = false;
    bool m_MustShow = false;  // whenever it wants to be, ahead of all others
    int m_StandardPriority = 50;
    std::string m_unlockWithMission;
    int m_unlockAfterIntervention = 0;  // a save id; 0 for none
    std::vector<eArbitraryProgressCondition> m_hideIfConditionIsMet;

    int m_CurrentPriority = 50;
    Ref<ZRRecommendedActivityHolder> m_ActivityHolder;

private:
    SceneObject& Card() const { return m_ControlledObject ? *m_ControlledObject : Object(); }
    float OffsetOf(eMoveToPosition position, float padding) const;

    Ref<SceneObject> m_Transform;  // what is moved; none before it is initialised
    float m_Width = 0;             // the way to its left and right places
    Vec3 m_OriginalPosition;
    bool m_initialised = false;
};
