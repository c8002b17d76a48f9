#include "engine/render/DrawCall.h"

#include "engine/render/Shader.h"

const ShaderName DrawCall::kMainTexture = "_MainTex", DrawCall::kLightmap = "u_lightmap";

const ShaderValues::Entry* DrawCall::FindEntry(ShaderName name, const ShaderValues& globals) const {
    for (const ShaderValues* holder : {&values, &material, &globals, &shader->defaults})
        if (const ShaderValues::Entry* entry = holder->FindEntry(name)) return entry;
    return nullptr;
}

Vec4 DrawCall::GetVector(ShaderName name) const {
    const ShaderValues::Entry* entry = FindEntry(name);
    return entry ? entry->vector : Vec4();
}

const Texture* DrawCall::TextureFor(ShaderName name, const ShaderValues& globals) const {
    if (name == kMainTexture && mainTexture) return mainTexture.get();
    if (name == kLightmap) return lightmap.get();
    const ShaderValues::Entry* entry = FindEntry(name, globals);
    return entry ? entry->texture.get() : nullptr;
}
