/*
 * Keeps one file for each pair of instance name and user id, in the platform's persistent data
 * folder. Write replaces that file as a whole, Read walks through its lines, and both report to
 * the platform's debug output when the instance traces messages.
 */
#include "game/online/legacy/QueuePersistor.h"

#include <fmt/format.h>

#include <stdexcept>

#include "engine/core/Files.h"
#include "engine/core/Strings.h"
#include "game/online/legacy/NInstance.h"

std::string QueuePersistor::GetFileName(const NInstance& instance) {
    return fmt::format(DataFileName, instance.Name, instance.NPlatform->UserId);
}

std::string QueuePersistor::GetPath(const NInstance& instance) {
    return instance.NPlatform->PersistentDataPath + "/" + GetFileName(instance);
}

void QueuePersistor::Log(const NInstance& instance, std::string_view message) {
    if (instance.TraceMessages) instance.NPlatform->DebugMsg(fmt::format("Queue: {}", message));
}

void QueuePersistor::Write(const NInstance& instance, const std::list<NRequest>& requests) {
    for (const NRequest& request : requests) Log(instance, "write " + request.JSON());
    Log(instance, "Writing Data to disk. ");
    // Three requests give three newlines; an empty queue gives an empty file, which wipes what was
    // kept before.
    Files::Replace(GetPath(instance), std::string(requests.size(), '\n'));
}

std::list<NRequest> QueuePersistor::Read(const NInstance& instance) {
    Log(instance, "Reading Persistent Queue");
    std::list<NRequest> requests;
    // Without a readable file the text is empty, and so is the list.
    const std::string text = Files::Read(GetPath(instance)).value_or("");
    for (const std::string_view line : Strings::Words(text, "\r\n"))
        if (!Strings::Trim(line).empty()) requests.push_back(StringToRequest(line));
    return requests;
}

NRequest QueuePersistor::StringToRequest(std::string_view) {
    // Reached only for a line that is not blank; the exception ends Read as a whole.
    throw std::runtime_error("a kept request cannot be read back");
}
