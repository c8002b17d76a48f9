#pragma once

// The strips of victory and defeat above a mission's last screens. These say it in their titles, and have none.
class InGameUIBanners {
public:
    enum class BannerMode { Off, Success, Failure };

    static void SetBannerMode(BannerMode, bool /*flipToRight*/) {}
};
