#include "game/liveops/multiplayer/KnightProfileRequest.h"

#include "game/liveops/multiplayer/UIScreen_KnightProfile.h"
#include "game/online/facade/BackEnd.h"
#include "game/ui/actions/UIActions.h"

void KnightProfileRequest::Send(const std::string& playerID) {
    BackEnd* backEnd = BackEnd::GetInstance();
    if (!backEnd) return;
    backEnd->ClearDownloadedKnightProfile();
    backEnd->RequestKnightProfile(playerID, {});
    m_knightProfileRequested = true;
}

KnightProfileRequest::Outcome KnightProfileRequest::Process() {
    using State = BackEnd::KnightProfileState;
    BackEnd* backEnd = BackEnd::GetInstance();
    if (!m_knightProfileRequested || !backEnd) return Outcome::Waiting;
    const State state = backEnd->GetDownloadedKnightProfileState();
    if (state != State::Success && state != State::Failure) return Outcome::Waiting;

    m_knightProfileRequested = false;
    if (state == State::Success) {
        UIScreen_KnightProfile::SetKnightProfile(backEnd->GetDownloadedKnightProfile());
        UIActions::GoToScreen("KnightProfile");
    }
    backEnd->ClearDownloadedKnightProfile();
    return state == State::Success ? Outcome::Opened : Outcome::Failed;
}
