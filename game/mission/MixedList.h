#pragma once

#include <memory>
#include <string>
#include <vector>

template <class Kind>
struct TypedList {
    std::vector<std::shared_ptr<Kind>> items;
};

// Items of several kinds in one order. Files list them as they come, or in the stored form: a list for each kind, and
// in m_Types the names of the kinds in their order. The source of such a list includes MixedListForms.h.
template <class Item, class... Kinds>
class MixedList : public TypedList<Kinds>... {
public:
    using Items = std::vector<std::shared_ptr<Item>>;

protected:
    void MoveToStoredForm();
    void TakeFromStoredForm();  // nothing, unless the list is in that form

    Items m_items;
    std::vector<std::string> m_Types;
};
