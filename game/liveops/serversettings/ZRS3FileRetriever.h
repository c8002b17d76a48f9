#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"

class WebCall;
struct WebRequest;

// What came of a request. A handler is an operation that takes one of these.
struct S3ResponseReceivedMessageArgs {
    std::shared_ptr<const WebCall> Response;  // finished, well or not; none when it could not be made
};

// Fetches files from the release's cloud storage, by name. Where that is stands in local-settings.txt: "s3host",
// "s3bucket", and for signed requests "s3key" and "s3secret".
class ZRS3FileRetriever final : public Component {
public:
    enum class S3AuthType { None, SigV2 };
    friend ENUM_NAMES(S3AuthType, None, SigV2);

    static void Describe(Fields<ZRS3FileRetriever>& f);

    void OnCreated() override;

    // The answer comes in a later frame, to the operation of that name on `target`, or else on this object. A name that
    // leads out of the bucket is answered with none.
    void S3Request_GET(std::string item, S3AuthType type, std::string handler, SceneObject* target = nullptr);

    std::string m_awsBucket;
    std::string m_accessKeyID, m_secretAccessKey;  // never logged
    std::string m_region;                          // no kind of request needs it
    std::string m_s3URL, m_s3URLBasePathHosted;    // "https://HOST/BUCKET/"
    bool enableDebugOutput = false;

private:
    Routine Fetch(std::string item, S3AuthType type, std::string handler, Ref<SceneObject> target);
    void Sign(WebRequest& request, std::string_view path) const;
    void PassResponseToObject(std::shared_ptr<const WebCall> call, std::string_view handler, SceneObject& target) const;

    int64_t m_lastUniqueNumber = 0;
};
