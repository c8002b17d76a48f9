#include "engine/scene/Layers.h"

#include <fmt/format.h>

#include <array>

#include "engine/assets/Assets.h"
#include "engine/core/PerRun.h"
#include "engine/data/XmlFile.h"

namespace {

struct LayerTable {
    LayerTable() {
        colliding.fill(LayerMask::Everything());
        const std::optional<AssetFile> file = Assets::FindFile("Layers", ".xml");
        const std::unique_ptr<XmlFile> xml = file ? file->ReadXml() : nullptr;
        if (!xml) return;
        for (pugi::xml_node layer : xml->Root().children("layer")) AddLayer(*xml, layer);
        for (pugi::xml_node layer : xml->Root().children("layer")) KeepApart(*xml, layer);
    }

    std::optional<int> Find(std::string_view name) const {
        for (size_t layer = 0; layer < names.size(); ++layer)
            if (names[layer] == name) return static_cast<int>(layer);
        return std::nullopt;
    }

    void AddLayer(const XmlFile& xml, pugi::xml_node layer) {
        xml.SlipUnknownAttributes(layer, {"name", "ignores"});
        const char* name = layer.attribute("name").value();
        if (Find(name)) return;
        if (names.size() == Layers::kCount) return xml.Slip(layer, "there is no room for another layer");
        names.emplace_back(name);
    }

    void KeepApart(const XmlFile& xml, pugi::xml_node layer) {
        const std::optional<int> own = Find(layer.attribute("name").value());
        if (!own) return;
        for (std::string_view name : Strings::Words(layer.attribute("ignores").value(), "|")) {
            if (name == "Everything") {
                for (int other = 0; other < Layers::kCount; ++other) KeepApart(*own, other);
            } else if (const std::optional<int> other = Find(name)) {
                KeepApart(*own, *other);
            } else {
                xml.Slip(layer, fmt::format("no such layer: {}", name));
            }
        }
    }

    void KeepApart(int a, int b) {
        colliding[a] = colliding[a] & ~LayerMask::Of(b);
        colliding[b] = colliding[b] & ~LayerMask::Of(a);
    }

    std::vector<std::string> names{"Default"};
    std::array<LayerMask, Layers::kCount> colliding;
};

}  // namespace

std::optional<int> Layers::Find(std::string_view name) { return PerRun<LayerTable>().Find(name); }

std::string_view Layers::Name(int layer) {
    const auto& names = PerRun<LayerTable>().names;
    return layer >= 0 && layer < std::ssize(names) ? std::string_view(names[layer]) : std::string_view();
}

LayerMask Layers::CollidingWith(int layer) { return PerRun<LayerTable>().colliding.at(layer); }
