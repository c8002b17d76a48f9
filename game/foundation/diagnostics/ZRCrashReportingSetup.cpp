/*
 * Prepares the crash reporters found on the setup's object as soon as it is created. An Android
 * reporter gets its app ID, a source of game state and, if it wants one, a feed of log entries;
 * for an iOS reporter the object is destroyed.
 */
#include "game/foundation/diagnostics/ZRCrashReportingSetup.h"

#include "engine/data/Fields.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZROnScreenExceptions.h"
#include "game/shell/Global.h"

namespace {

void ConnectReporter(CrashReporter& reporter) {
    reporter.m_appID = ZRSettings::GetInstance().CrashReportingAppID;
    reporter.m_gameStateHeader = Global::CrashReportGameStateHeader;
    if (reporter.m_logExceptions)
        ZROnScreenExceptions::RegisterAdditionalLogCallback([listener = Ref(&reporter)](const Log::Entry& entry) {
            if (listener) listener->HandleLog(entry);
        });
    reporter.Object().KeepAcrossScenes();
}

}  // namespace

void CrashReporter::Describe(Fields<CrashReporter>& f) {
    f.Base<Component>();
    FIELD(m_logExceptions);
}

void ZRCrashReportingSetup::Describe(Fields<ZRCrashReportingSetup>& f) { f.Base<Component>(); }

void ZRCrashReportingSetup::OnCreated() {
    for (CrashReporter* reporter : Object().GetAll<CrashReporter>()) {
        switch (reporter->GetPlatform()) {
        case CrashReporter::Platform::IOS: reporter->Object().Destroy(); break;
        case CrashReporter::Platform::Android: ConnectReporter(*reporter); break;
        }
    }
}
