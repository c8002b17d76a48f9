#pragma once

#include <map>
#include <optional>
#include <string>

// A line of advice for the loading screen, which waits until the level that it speaks of is open.
class GameDataLoadingTip {
public:
    enum class SubTipEnum { Pencil, ForceTouch };

    GameDataLoadingTip(std::string stringID, int levelIndex, bool isSubTip)
        : m_tipStringID(std::move(stringID)), m_levelIndex(levelIndex), m_isSubTip(isSubTip) {}

    const std::string& GetTipStringID() const { return m_tipStringID; }
    bool IsSubTip() const { return m_isSubTip; }  // shown only by a level that asks for it
    bool IsUnlocked() const { return m_unlocked; }
    void TryUnlock();

    // Its wording for another way of playing.
    void SetSubTip(SubTipEnum kind, std::optional<std::string> stringID);
    std::optional<std::string> GetSubTip(SubTipEnum kind) const;

private:
    std::string m_tipStringID;
    int m_levelIndex;
    bool m_unlocked = false;
    bool m_isSubTip;
    std::map<SubTipEnum, std::string> m_subTips;
};
