/*
 * Turns the raw answer to a graph request into a GraphAPIResult and hands it to the waiting
 * callback, and removes the component's object as soon as it has been created.
 */
#include "game/services/platform/TVOSFacebook.h"

#include <utility>

#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"

void TVOSFacebook::Describe(Fields<TVOSFacebook>& f) {
    f.Base<Component>();
    FIELD(m_showFacebookLoginButtonIfRequired);
}

void TVOSFacebook::OnCreated() {
    s_instance = this;
    Object().Destroy();
}

void TVOSFacebook::GraphNativeAPICallback(std::string_view error, std::string_view json,
                                          std::span<const char> picture) {
    GraphAPIResult result{.Error = std::string(error), .RawResult = std::string(json)};
    // Text that is no JSON, or JSON that is no object, leaves the dictionary null; RawResult keeps
    // the text either way.
    if (auto parsed = JsonValue::Parse(json); parsed && parsed->As<JsonValue::Object>())
        result.ResultDictionary = std::move(*parsed);
    if (!picture.empty()) result.Texture = Texture::Decode({picture.data(), picture.size()});
    // The callback is taken out before it runs, so it hears only once and may leave a new one in
    // its place.
    if (const GraphCallback tell = std::exchange(m_pendingCallback, {})) tell(result);
}
