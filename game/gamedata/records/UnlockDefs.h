#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/data/ZRXmlResource.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

class Achievement;

enum class UnlockState {
    ProgressLocked,
    CurrencyLocked,  // only its price is left
    Unlocked,
};

// What it takes to own a livery, pattern, emblem or colour, and whether the player does. 0 or less asks nothing.
class UnlockDef {
public:
    static void Describe(Fields<UnlockDef>& f);

    UnlockState GetUnlockState();  // one with nothing left to meet unlocks itself, for good
    bool IsUnlocked() { return GetUnlockState() == UnlockState::Unlocked; }
    bool GetUnseen();  // it came within reach, or was won, since the last look
    void MarkAsSeen() { m_lastSeenState = GetUnlockState(); }
    void MarkAsUnlocked() { m_isUnlocked = true; }

    std::string GetLockedText();
    std::string GetLongProgressLockedText(std::string_view itemName);
    std::string GetApplyCostLockedText() const;

    std::string m_unlockId;
    int m_level = 0;
    std::string m_special;  // the text id of a gate that only a reward or a purchase opens
    int m_softCurrency = 0;
    int m_hardCurrency = 0;
    int m_applyCost = 0;  // each time it is put on; in gold if the price is, else in ore
    std::string m_achievementID;
    int m_vip = 0;                     // a VIP of this level has it, whatever else it asks
    bool m_monthlyPassReward = false;  // owned while the pass is valid; its gate says why it is locked

private:
    friend class UnlockDefs;

    bool LacksLevel() const;
    bool LacksVIPLevel() const;
    const Achievement* GetLackingAchievement() const;
    bool HasPrice() const { return m_hardCurrency > 0 || m_softCurrency > 0; }

    bool m_isUnlocked = false;
    UnlockState m_lastSeenState = UnlockState::ProgressLocked;
};

// Everything that can be unlocked, from assets/data/UnlockDefs.xml.
class UnlockDefs final : public ZRXmlResource, public ISaveGameHandler {
public:
    static constexpr std::string_view m_oneTimeUnlocksResetKey = "m_resetBuggedUnlocksOneTime";

    static void Describe(Fields<UnlockDefs>& f);
    UnlockDefs() { m_defaultDef.MarkAsUnlocked(); }
    void PostLoad() override;
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;
    void CheckOneTimeReset();

    std::vector<UnlockDef>& UnlockDefList() { return m_unlockDefList; }
    UnlockDef& GetUnlockDef(std::string_view unlockID);  // an unlocked one for an empty or unknown id
    bool IsDefUnlocked(std::string_view unlockID);       // false for those
    std::vector<UnlockDef*> GetLockedDefs(std::string_view special);
    std::vector<UnlockDef*> GetAllLockedDefs();
    bool IsAllItemsUnlocked(std::string_view special) { return GetLockedDefs(special).empty(); }
    int GetNumItemsUnlockedAtLevel(int level) const;

    int GetNumUnlocksUnseen();
    void RefreshUnlocksSeen();
    void UnlockAll();  // for developers

private:
    std::vector<UnlockDef> m_unlockDefList;
    std::map<std::string, size_t, std::less<>> m_unlockDefDict;  // positions in the list
    UnlockDef m_defaultDef;
    bool m_oneTimeUnlockFired = false;
};
