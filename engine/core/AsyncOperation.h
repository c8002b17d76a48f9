#pragma once

// Work that ends in a later frame. A routine can wait for a shared_ptr to one.
class AsyncOperation {
public:
    virtual ~AsyncOperation() = default;

    virtual bool IsDone() const = 0;
};
