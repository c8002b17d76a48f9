#pragma once

#include "engine/core/Service.h"

// Where players rate the game: its page in the store.
class ReviewPage : public Service<ReviewPage> {
public:
    virtual ~ReviewPage() = default;
    virtual void Open() = 0;
};
