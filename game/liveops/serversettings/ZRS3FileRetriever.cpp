#include "game/liveops/serversettings/ZRS3FileRetriever.h"

#include <fmt/format.h>
#include <openssl/hmac.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "engine/platform/Opener.h"
#include "engine/platform/Web.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/data/Base64.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/runtime/ZRInternet.h"

namespace file_retriever {

// Each piece by itself, so that no name can change what is asked for. Empty for one that leads out of its folder.
std::string EncodedPath(std::string_view item) {
    std::string path;
    for (std::string_view segment : Strings::Split(item, '/')) {
        if (segment.empty() || segment == "." || segment == "..") return {};
        path += (path.empty() ? "" : "/") + PercentEncoded(segment);
    }
    return path;
}

std::string HmacSha1(std::string_view key, std::string_view text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned length = 0;
    HMAC(EVP_sha1(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(text.data()),
         text.size(), digest, &length);
    return {reinterpret_cast<const char*>(digest), length};
}

}  // namespace file_retriever

void ZRS3FileRetriever::Describe(Fields<ZRS3FileRetriever>& f) {
    f.Base<Component>();
    FIELD(m_awsBucket);
    FIELD(m_accessKeyID);
    FIELD(m_secretAccessKey);
    FIELD(m_region);
    FIELD(enableDebugOutput);
}

void ZRS3FileRetriever::OnCreated() {
    const ZRData& data = ZRData::GetInstance();
    if (m_awsBucket.empty()) m_awsBucket = data.GetValue("s3bucket").value_or("");
    if (m_accessKeyID.empty()) m_accessKeyID = data.GetValue("s3key").value_or("");
    if (m_secretAccessKey.empty()) m_secretAccessKey = data.GetValue("s3secret").value_or("");
    m_s3URL = m_s3URLBasePathHosted =
        fmt::format("https://{}/{}/", data.GetValue("s3host").value_or(""), PercentEncoded(m_awsBucket));
}

void ZRS3FileRetriever::S3Request_GET(std::string item, S3AuthType type, std::string handler, SceneObject* target) {
    if (EnumName(type).empty()) return;
    StartRoutine(Fetch(std::move(item), type, std::move(handler), target ? target : &Object()));
}

Routine ZRS3FileRetriever::Fetch(std::string item, S3AuthType type, std::string handler, Ref<SceneObject> target) {
    std::shared_ptr<WebCall> call;
    const std::string path = file_retriever::EncodedPath(item);
    if (path.empty()) Log::Error(fmt::format("'{}' is no name of a stored file", item));
    if (!path.empty() && ZRInternet::IsConnected_()) {
        WebRequest request{.url = m_s3URL + path, .followsRedirects = false};
        if (type == S3AuthType::SigV2) {
            Sign(request, path);
            m_lastUniqueNumber = std::max(DateTime::UtcNow().Ticks(), m_lastUniqueNumber + 1);
            request.url += fmt::format("?make_url_unique{}", m_lastUniqueNumber);  // past every cache on the way
        }
        call = Web::Send(std::move(request));
        co_await std::shared_ptr<const AsyncOperation>(call);
    } else {
        co_await Wait::NextFrame();
    }
    if (enableDebugOutput)
        Log::Info(fmt::format("{}: {}", item, call ? fmt::to_string(call->Response().status) : "not asked for"));
    if (target) PassResponseToObject(call, handler, *target);
}

// By the storage service's signature of the second version.
void ZRS3FileRetriever::Sign(WebRequest& request, std::string_view path) const {
    const std::string date = DateTime::UtcNow().ToString("yyyyMMddTHHmmssZ");
    const std::string resource = fmt::format("/{}/{}", PercentEncoded(m_awsBucket), path);
    const std::string signature = Base64::Encode(
        file_retriever::HmacSha1(m_secretAccessKey, fmt::format("GET\n\n\n\nx-amz-date:{}\n{}", date, resource)));
    request.headers = {{"Authorization", fmt::format("AWS {}:{}", m_accessKeyID, signature)}, {"x-amz-date", date}};
}

void ZRS3FileRetriever::PassResponseToObject(std::shared_ptr<const WebCall> call, std::string_view handler,
                                             SceneObject& target) const {
    target.Send(handler, {Argument::Of(S3ResponseReceivedMessageArgs{std::move(call)})});
}
