#pragma once

class ZRIAPItem;

// Everything that is for sale, in a fixed order.
class IIAPCollection {
public:
    virtual ~IIAPCollection() = default;
    virtual int GetNumItems() const = 0;
    virtual ZRIAPItem& GetZRIAPItem(int index) = 0;
};
