#include "game/foundation/save/ZRCloudFileMigration.h"

#include <fmt/format.h>

#include <list>
#include <map>

#include "engine/core/PerRun.h"
#include "engine/core/Signal.h"
#include "game/foundation/runtime/ZRGameUpdate.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/online/facade/BackEnd.h"
#include "game/services/analytics/Analytics.h"

namespace {

// In place of a count of documents, these tell analytics which storage was read.
constexpr int kDocumentCopyMark = -2;
constexpr int kRecordCopyMark = -1;

struct TwoCopyLoad {
    std::string fileName;
    bool keepsDocument = false;
    std::optional<std::string> document;
    std::optional<std::string> record;
    Subscription everyFrame;
};

struct MigrationState {
    std::list<TwoCopyLoad> loads;
    std::map<std::string, std::string, std::less<>> keptCopies;
};

void RecordCloudLoad(bool ofDocument, bool same, std::optional<std::string_view> reason) {
    Analytics::GetCastedInstance().RecordEvent_CloudSaveDataLoad(EnumName(ZRCloudFileMigration::CurrentEnrolledPhase()),
                                                                 ofDocument ? "iCloud" : "CloudKit", same, reason,
                                                                 ofDocument ? kDocumentCopyMark : kRecordCopyMark);
}

void FinishIfBothAreHere(std::list<TwoCopyLoad>::iterator load) {
    if (!load->document || !load->record) return;
    std::string reason;
    const bool same = ZRCloudFileMigration::CompareFiles(*load->document, *load->record, reason);
    PerRun<MigrationState>().keptCopies[load->fileName] = load->keepsDocument ? *load->document : *load->record;
    RecordCloudLoad(load->keepsDocument, same, reason);
    PerRun<MigrationState>().loads.erase(load);
}

}  // namespace

void ZRCloudFileMigration::LoadCloudFile(std::string_view, const std::function<void(bool)>&) {
    if (ZRInternet::IsConnected() && !BackEnd::IsInitialised()) BackEnd::Create();
}

void ZRCloudFileMigration::LoadPhase3(std::string_view) { RecordCloudLoad(false, false, std::nullopt); }

std::optional<std::string> ZRCloudFileMigration::GetKeptCopy(std::string_view fileName) {
    const auto& copies = PerRun<MigrationState>().keptCopies;
    const auto found = copies.find(fileName);
    return found == copies.end() ? std::nullopt : std::optional(found->second);
}

bool ZRCloudFileMigration::CompareFiles(std::string_view, std::string_view, std::string& reason) {
    reason.clear();
    return false;
}

std::string ZRCloudFileMigration::HashToString(std::string_view bytes) {
    std::string text = "0x";
    for (unsigned char byte : bytes) text += fmt::format("{:X}", byte);
    return text;
}

void ZRCloudFileMigration::LoadBothCopies(std::string_view fileName, MigrationPhase phase) {
    auto& loads = PerRun<MigrationState>().loads;
    const auto load = loads.insert(loads.end(), {std::string(fileName), phase == MigrationPhase::Phase1});
    LoadICloudDocument(fileName, [load](std::string bytes) { load->document = std::move(bytes); });
    LoadCloudKitRecord(fileName, [load](std::string bytes) { load->record = std::move(bytes); });
    load->everyFrame = ZRGameUpdate::OnUpdate().Listen([load] { FinishIfBothAreHere(load); });
}
