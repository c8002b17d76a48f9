#pragma once

#include <memory>
#include <vector>

class Inventory;
class InventoryItem;
class KnightState;
struct ItemStats;
struct PlayerStats;

// The inventory, loadouts, the forge and the screens share items, and an item outlives its removal from any of them.
using ItemPtr = std::shared_ptr<InventoryItem>;
using ItemList = std::vector<ItemPtr>;
