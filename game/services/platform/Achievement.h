#pragma once

#include <memory>
#include <string>

class Texture;
class ZRKeyValueStore;

enum class AchievementRank { Bronze, Silver, Gold };

// Something that a player may be proud of. It is unlocked once, and told to the platform's games service.
class Achievement {
public:
    static constexpr float m_secondsActive = 3;  // that its toast stays

    // `textNumber` ends the ids of its three texts.
    Achievement(std::string gameID, int textNumber, int value, bool visible = true);
    virtual ~Achievement() = default;

    virtual bool IsIncremental() const { return false; }
    virtual float PercentComplete() const { return m_isUnlocked ? 100.f : 0.f; }
    virtual void Reset();
    virtual void Save(ZRKeyValueStore& store) const;
    virtual void Load(const ZRKeyValueStore& store);

    const std::string& GameID() const { return m_strGameID; }
    const std::string& Name() const { return m_strName; }  // this and the next two are text ids
    std::string Description() const;
    const std::string& UnlockText() const { return m_strUnlockText; }
    int Value() const { return m_value; }  // points
    AchievementRank GetRank() const;
    const std::shared_ptr<Texture>& AvatarTexture() const { return m_texAvatar; }
    bool IsUnlocked() const { return m_isUnlocked; }
    bool HasUnlockBeenDisplayed() const { return m_hasUnlockDisplayed; }
    std::string SaveLoadKey() const { return "Achievement." + m_strGameID; }

    void Display() {}
    void DisplayFinishedCallback();  // its toast has gone
    void MarkDisplayed() { m_hasUnlockDisplayed = m_isUnlocked; }

    // To the games service. What cannot be told now is told by the manager's next synchronisation.
    void ReportUnlockedAchievementOnline(bool reportAll);
    void ReportIncrementalAchievementOnline(int increment);

protected:
    void NoteChange();  // that the games service does not know yet

    bool m_isUnlocked = false;
    bool m_needsToSync = false;

private:
    std::string m_strGameID;
    std::string m_strName, m_strDescription, m_strUnlockText;
    std::shared_ptr<Texture> m_texAvatar;
    int m_value = 0;
    bool m_isHidden = false;
    bool m_hasUnlockDisplayed = false;
};

class Achievement_Binary final : public Achievement {
public:
    using Achievement::Achievement;

    void Unlock();
};

// Unlocked by reaching a count. A negative target is counted down to.
class Achievement_Counter final : public Achievement {
public:
    Achievement_Counter(std::string gameID, int textNumber, int value, int countTarget, int counter = 0);

    bool IsIncremental() const override { return true; }
    float PercentComplete() const override;
    void Reset() override;
    void Save(ZRKeyValueStore& store) const override;
    void Load(const ZRKeyValueStore& store) override;

    int Counter() const { return m_counter; }
    int CountTarget() const { return m_countTarget; }
    void Increment(int increment);
    bool IsCountFulfilled() const;
    void CheckCount();

private:
    int m_countTarget = 0;
    int m_counter = 0;
};

// The same for an amount with a fraction.
class Achievement_Float final : public Achievement {
public:
    Achievement_Float(std::string gameID, int textNumber, int value, float target, float counter = 0);

    float PercentComplete() const override;
    void Reset() override;
    void Save(ZRKeyValueStore& store) const override;
    void Load(const ZRKeyValueStore& store) override;

    void Increment(float increment);
    void CheckCount();

private:
    float m_fTarget = 0;
    float m_fCounter = 0;
};
