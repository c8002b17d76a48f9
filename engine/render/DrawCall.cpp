#include "engine/render/DrawCall.h"

#include "engine/render/Shader.h"

const ShaderValues::Entry* DrawCall::FindEntry(ShaderName name, const ShaderValues& globals) const {
    for (const ShaderValues* holder : {&values, &material, &globals, &shader->defaults})
        if (const ShaderValues::Entry* entry = holder->FindEntry(name)) return entry;
    return nullptr;
}

Vec4 DrawCall::GetVector(ShaderName name) const {
    const ShaderValues::Entry* entry = FindEntry(name);
    return entry ? entry->vector : Vec4();
}
