#include "game/services/platform/ZRGPGServicesManager.h"

#include <fmt/format.h>
#include <filesystem>

#include "engine/app/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/PerRun.h"

namespace games_service {

class CloudInAFolder final : public CloudSaveService {
public:
    bool IsSignedIn() const override { return true; }

    void Read(std::string_view name, Reply reply) override {
        std::error_code error;
        if (!std::filesystem::exists(PathOf(name), error)) return reply(AnswerTo(!error));
        // One that cannot be read must not pass for none, or the next save would replace it.
        Answer answer{.bytes = Files::Read(PathOf(name))};
        reply(answer.bytes ? std::move(answer) : AnswerTo(false));
    }

    void Commit(std::string_view name, std::string, std::string bytes, Reply reply) override {
        reply(AnswerTo(Files::Replace(PathOf(name), bytes)));
    }

    void Delete(std::string_view name, Reply reply) override {
        std::error_code error;
        std::filesystem::remove(PathOf(name), error);
        reply(AnswerTo(!error));
    }

private:
    static Answer AnswerTo(bool success) { return {.status = success ? Status::Success : Status::InternalError}; }
    static std::string PathOf(std::string_view name) {
        return fmt::format("{}/cloud/{}", Engine::Instance().DataFolder(), name);
    }
};

}  // namespace games_service

void ZRGPGServicesManager::SignIn() {
    if (!CloudSaveService::Exists()) PerRun<games_service::CloudInAFolder>();
}
