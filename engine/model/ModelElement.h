#pragma once

#include <map>
#include <set>

#include "engine/assets/Asset.h"
#include "engine/data/XmlFile.h"
#include "engine/model/Palette.h"
#include "engine/model/Route.h"

// The text of a ".model" file, kept for the models that use it.
class ModelText final : public Asset {
public:
    using AssetKind = ModelText;

    std::unique_ptr<XmlFile> xml;
    mutable std::set<std::string> reported;  // an element is read once for each of its copies, but reported once
};

// What an element hands down to those inside it.
struct ModelStyle {
    std::string_view color = "Steel";
    std::string_view edge;  // the colour of bevels
    std::string_view material = "Lit";
    std::map<std::string_view, std::string_view> swaps;
    std::shared_ptr<const Route> route;
    std::optional<float> glow;
    float bevel = 0;
    float smooth = 0;  // degrees
    float shade = 1;
    float fade = 0.2f;  // how much darker a shape is at its foot
    float vary = 0;
    float rough = 0;  // metres
    Vec2 mottle;      // how much lighter or darker its clouds are, and metres from one to the next
};

// One element of a model as it is being read, with the style that holds for it.
class ModelElement {
public:
    // A few numbers, and perhaps a colour: "0.5 1.2 Brass".
    struct Row {
        std::vector<float> numbers;
        std::optional<Swatch> paint;

        float At(size_t index, float fallback = 0) const { return index < numbers.size() ? numbers[index] : fallback; }
    };

    ModelElement(const ModelText& text, pugi::xml_node node, ModelStyle inherited);

    const ModelText& Text() const { return m_text; }
    pugi::xml_node Node() const { return m_node; }
    const ModelStyle& Style() const { return m_style; }

    bool Has(const char* name) const { return m_node.attribute(name); }
    std::string_view Word(const char* name) const { return m_node.attribute(name).value(); }
    template <class T>
    T Get(const char* name, T fallback) const {
        if (Has(name) && !ParseValue(Word(name), fallback)) SlipUnreadable(name);
        return fallback;
    }
    int Count(const char* name, int fallback, int least, int most) const;
    std::vector<Row> Rows(const char* name, size_t leastNumbers, size_t mostNumbers) const;  // parted by ";"
    const Route* NeededRoute() const;  // reports it when there is none
    std::string_view Swapped(std::string_view name) const;
    std::optional<Swatch> Paint(std::string_view color) const;  // "Brass", "Brass*0.8" or "#c89b3c"; none for ""

    void Slip(std::string_view message) const;
    void SlipUnreadable(const char* name) const;

private:
    const ModelText& m_text;
    pugi::xml_node m_node;
    ModelStyle m_style;
};
