#pragma once

class ZRKeyValueStore;

// Whatever keeps values in the saved game. Once it is registered with GameData it is called on every load and save,
// until it is destroyed or the game is reset.
class ISaveGameHandler {
public:
    virtual ~ISaveGameHandler();

    // A game may be loaded over another, so a missing key must give the new player's value, never the one held.
    virtual void Load(const ZRKeyValueStore& /*store*/) {}
    virtual void Save(ZRKeyValueStore& /*store*/) {}
};
