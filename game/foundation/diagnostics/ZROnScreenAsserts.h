#pragma once

#include <queue>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class ZRStyledText;

// The panel on which failed asserts are shown, one at a time, while ZRSettings has on-screen debugging on.
class ZROnScreenAsserts final : public Component {
public:
    enum class MsgType { Assert, Error, Warning, Exception, Info };
    static constexpr size_t kMostWaiting = 20;  // further ones are dropped

    static void Describe(Fields<ZROnScreenAsserts>& f);
    static ZROnScreenAsserts* GetInstance() { return s_instance; }

    void DisplayAssert(std::string info, std::string callStack, MsgType type);  // now, or in its turn
    void ShowAssert(const std::string& info, const std::string& callStack, MsgType type);
    void QueueAssert(std::string info, std::string callStack, MsgType type);
    void DismissAssert();

    void OnCreated() override { s_instance = this; }

    Ref<SceneObject> m_AssertRoot;  // active while a message is shown
    Ref<ZRStyledText> m_AssertInfo;
    Ref<ZRStyledText> m_AssertCallStack;
    Ref<ZRStyledText> m_AssertTitle;
    Color m_assertColor = Color::FromRgb(0xff5a4d);
    Color m_exceptionColor = Color::FromRgb(0xffb347);
    Color m_infoColor = Color::FromRgb(0x6cc4ff);
    std::vector<Ref<Image>> m_colourables;  // take the title's colour

private:
    struct QueuedAssert {
        std::string m_info;
        std::string m_callStack;
        MsgType m_msgType;
    };

    std::pair<std::string, Color> Title() const;
    void UpdateTitle();

    static inline Ref<ZROnScreenAsserts> s_instance;

    std::queue<QueuedAssert> m_AssertQueue;
    MsgType m_msgType = MsgType::Assert;
};
