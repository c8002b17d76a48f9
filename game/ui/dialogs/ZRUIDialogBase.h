#pragma once

#include "engine/scene/Component.h"

class ZRUIDialogDefinition;

// The base of every dialog. Its object is hidden in the scene; the dialog manager opens it in its turn, and it closes
// itself after setting its result.
class ZRUIDialogBase : public Component {
public:
    static constexpr int kNoResult = -1;

    static void Describe(Fields<ZRUIDialogBase>& f);

    virtual void Open(ZRUIDialogDefinition& /*def*/) { Open(); }
    virtual void Open();
    virtual void Close();

    bool IsOpen() const { return m_open; }
    int GetResult() const { return m_result; }
    void SetResult(int result) { m_result = result; }

protected:
    bool m_open = false;
    int m_result = kNoResult;
};
