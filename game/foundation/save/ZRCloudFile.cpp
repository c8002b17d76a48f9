#include "game/foundation/save/ZRCloudFile.h"

#include <fmt/format.h>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/save/CloudRequestQueue.h"
#include "game/foundation/save/ZRDataEncryption.h"
#include "game/foundation/text/Culture.h"

namespace {

using CloudStatus = CloudSaveService::Status;

struct CloudLink {
    CloudRequestQueue requests;
    ZRFile::Header header;  // shared, so that the origin of the copy that was read is written again
    std::string retrieved;
    ZRCloudFile::State stateOnBoot = ZRCloudFile::State::Unknown;
    int unansweredReads = 0;
    bool lastCommitFailed = false;
    bool leftAlone = false;
};

CloudLink& Cloud() { return PerRun<CloudLink>(); }

bool CanReachCloud() { return CloudSaveService::Exists() && CloudSaveService::Instance().IsSignedIn(); }

}  // namespace

ZRCloudFile::State& ZRCloudFile::StateOnBoot() { return Cloud().stateOnBoot; }

void ZRCloudFile::Save(std::string_view content) {
    if (!CanReachCloud() || IsCloudLeftAlone()) return;
    Cloud().lastCommitFailed = false;
    Cloud().requests.Add(
        [envelope = ZRDataEncryption::Encrypt(content, Cloud().header)](CloudSaveService& service, auto reply) {
            if (IsCloudLeftAlone()) return reply({});  // since it was queued
            service.Commit(kSavedGameName, "Saved Game at " + Culture::ToString(DateTime::Now(), "g"), envelope, reply);
        },
        [](const CloudSaveService::Answer& answer) {
            Cloud().lastCommitFailed = answer.status != CloudStatus::Success;
            if (LastCommitFailed())
                s_Log.WriteWarning(fmt::format("the save did not reach the cloud: {}", EnumName(answer.status)));
        });
}

bool ZRCloudFile::LastCommitFailed() { return Cloud().lastCommitFailed; }

void ZRCloudFile::Delete() {
    if (!CanReachCloud() || IsCloudLeftAlone()) return;
    Cloud().requests.Add([](CloudSaveService& service, auto reply) { service.Delete(kSavedGameName, reply); },
                         [](const CloudSaveService::Answer&) {});
}

void ZRCloudFile::RequestRead(std::function<void()> onRead) {
    if (!CanReachCloud()) return;
    ++Cloud().unansweredReads;
    Cloud().requests.Add(
        [](CloudSaveService& service, auto reply) { service.Read(kSavedGameName, reply); },
        [onRead = std::move(onRead)](CloudSaveService::Answer answer) {
            --Cloud().unansweredReads;
            const std::string_view status = EnumName(answer.status);
            if (answer.status != CloudStatus::Success)
                return Log::Warning(fmt::format("Error {} game: {}", answer.opened ? "reading" : "opening", status));
            Log::Info(fmt::format("SaveGameLoaded, success={}, data: {}", status,
                                  answer.bytes ? std::to_string(answer.bytes->size()) : "null"));
            SetRetrievedCloudSave(std::move(answer.bytes).value_or(""));
            onRead();
        });
}

bool ZRCloudFile::IsBeingRead() { return Cloud().unansweredReads > 0; }

void ZRCloudFile::Update() { Cloud().requests.Update(); }

void ZRCloudFile::SetRetrievedCloudSave(std::string envelope) { Cloud().retrieved = std::move(envelope); }

bool ZRCloudFile::HasRetrievedCloudSave() { return !Cloud().retrieved.empty(); }

std::optional<std::string> ZRCloudFile::LoadToMemoryStream() {
    return ZRDataEncryption::Decrypt(Cloud().retrieved, Cloud().header);
}

bool ZRCloudFile::KeepRetrievedCloudSave(std::string_view label) {
    const std::string path = ZRFile::GetSavePath(fmt::format("{}.cloud-{}", kSavedGameName, label));
    s_Log.Write("keeping the cloud's copy as " + path, ZRLogLevel::ImportantInfo);
    return Files::Replace(path, Cloud().retrieved);
}

void ZRCloudFile::LeaveCloudAlone() { Cloud().leftAlone = true; }

bool ZRCloudFile::IsCloudLeftAlone() { return Cloud().leftAlone; }

void ZRCloudFile::SetMigrated() { Cloud().header.m_origin = ZRFile::Header::SavedataOrigin::Migrated; }
