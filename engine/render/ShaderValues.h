#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Recycled.h"
#include "engine/math/Color.h"
#include "engine/math/Math.h"

class Texture;

// The name of a uniform or keyword as a number. A text converts to it by a look-up; keep one to save that.
class ShaderName {
public:
    ShaderName(std::string_view text);
    ShaderName(const char* text) : ShaderName(std::string_view(text)) {}

    std::string_view Text() const;
    bool operator==(const ShaderName&) const = default;

private:
    uint32_t m_number;
};

// Named numbers, textures and keywords for shaders. A draw takes each from the first that has it: its renderer, its
// material, Graphics::Globals(), the shader's defaults. A keyword is on when any of them has it on.
// A copy costs next to nothing and is not touched by later changes.
class ShaderValues {
public:
    struct Entry {
        ShaderName name;
        Vec4 vector;
        std::shared_ptr<Texture> texture;
    };

    void SetFloat(ShaderName name, float value) { SetVector(name, Vec4(value, 0, 0, 0)); }
    void SetColor(ShaderName name, Color value) { SetVector(name, Vec4(value.r, value.g, value.b, value.a)); }
    void SetVector(ShaderName name, Vec4 value);
    void SetTexture(ShaderName name, std::shared_ptr<Texture> texture);  // none is drawn as white
    void SetKeyword(ShaderName keyword, bool on = true);
    void ChooseKeyword(ShaderName on, ShaderName off) { SetKeyword(on, true), SetKeyword(off, false); }
    bool Parse(ShaderName name, std::string_view text);  // one to four numbers, a colour, or a texture's path
    void Clear() { m_table.reset(); }

    // Zero or none for what was never set.
    float GetFloat(ShaderName name) const { return GetVector(name).x; }
    Color GetColor(ShaderName name) const;
    Vec4 GetVector(ShaderName name) const;
    std::shared_ptr<Texture> GetTexture(ShaderName name) const;
    bool HasKeyword(ShaderName keyword) const;

    const Entry* FindEntry(ShaderName name) const;
    std::span<const Entry> Entries() const { return m_table ? m_table->entries : std::span<const Entry>(); }
    bool IsSameAs(const ShaderValues& other) const { return m_table == other.m_table; }  // one is a copy of the other

private:
    // A value that changes in every frame needs a new one in every frame: the last frame's draws hold the old one.
    struct Table {
        RecycledVector<Entry> entries;
        RecycledVector<ShaderName> keywords;
    };

    Table& Edit();
    Entry& EditEntry(ShaderName name);

    std::shared_ptr<Table> m_table;
};
