#pragma once

#include "game/foundation/save/CloudSaveService.h"

// The cloud's saved game, as a file in the data folder's "cloud". Another device's save can be put there. It is open to
// whoever is signed in to the platform's games service.
class SimulatedCloud final : public CloudSaveService {
public:
    static std::string PathOf(std::string_view name);

    bool IsSignedIn() const override;
    void Read(std::string_view name, Reply reply) override;
    void Commit(std::string_view name, std::string description, std::string bytes, Reply reply) override;
    void Delete(std::string_view name, Reply reply) override;
};
