#pragma once

// What the player has answered when asked to rate the game, and the way to where that is done.
class ZRRating {
public:
    static ZRRating& GetInstance();

    bool HasUserRatedBefore() const { return m_userHasRated; }  // they may be asked again all the same
    static void ShowRatingDialog(float delay);                  // real seconds
    static void CancelRatingDialog();                           // unless the player has been asked
    void GoToAppStorePageToRate();
    void SetUserHasRated();
    void OnUserDeclinedToRate();
    void OnUserDeclinedToRateForever();

private:
    void Init();

    bool m_userHasRated = false;
    int m_userHasRefusedToRateCount = 0;
};
