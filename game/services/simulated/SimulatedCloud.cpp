#include "game/services/simulated/SimulatedCloud.h"

#include <fmt/format.h>

#include <filesystem>

#include "engine/app/Engine.h"
#include "engine/core/Files.h"
#include "game/services/platform/GamesService.h"

namespace {

CloudSaveService::Answer AnswerTo(bool success) {
    using Status = CloudSaveService::Status;
    return {.status = success ? Status::Success : Status::InternalError};
}

}  // namespace

std::string SimulatedCloud::PathOf(std::string_view name) {
    return fmt::format("{}/cloud/{}", Engine::Instance().DataFolder(), name);
}

bool SimulatedCloud::IsSignedIn() const { return !GamesService::Exists() || GamesService::Instance().IsSignedIn(); }

void SimulatedCloud::Read(std::string_view name, Reply reply) {
    std::error_code error;
    if (!std::filesystem::exists(PathOf(name), error)) return reply(AnswerTo(!error));
    // One that cannot be read must not pass for none, or the next save would replace it.
    Answer answer{.bytes = Files::Read(PathOf(name))};
    reply(answer.bytes ? std::move(answer) : AnswerTo(false));
}

void SimulatedCloud::Commit(std::string_view name, std::string, std::string bytes, Reply reply) {
    reply(AnswerTo(Files::Replace(PathOf(name), bytes)));
}

void SimulatedCloud::Delete(std::string_view name, Reply reply) {
    std::error_code error;
    std::filesystem::remove(PathOf(name), error);
    reply(AnswerTo(!error));
}
