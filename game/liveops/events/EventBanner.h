#pragma once

class GameDataPeriodicChallengeBase;
class Image;
class ZRAutocroppedImage;

// The picture of the region that an event is set in, and the event's own sign.
struct EventBanner {
    static void ShowPicture(ZRAutocroppedImage& picture, const GameDataPeriodicChallengeBase& event);
    static void ShowIcon(Image& icon, const GameDataPeriodicChallengeBase& event);
};
