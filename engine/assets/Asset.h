#pragma once

#include <string>

template <class T>
class Fields;

// Something that many objects share and that usually comes from a file: a mesh, a sound, a template. Held by
// shared_ptr. Each kind that has a loader says so with `using AssetKind = ItsOwnName;`.
class Asset {
public:
    virtual ~Asset() = default;

    const std::string& AssetPath() const { return m_assetPath; }  // empty for one that code has made
    // The last piece of the path, unless it was given another.
    const std::string& AssetName() const { return m_assetName; }
    void SetAssetName(std::string name) { m_assetName = std::move(name); }

private:
    friend class Assets;

    std::string m_assetPath;
    std::string m_assetName;
};

// An asset that is nothing but authored fields. Its ".asset" file holds one element, named after the registered class.
class DataAsset : public Asset {
public:
    using AssetKind = DataAsset;
    static void Describe(Fields<DataAsset>&) {}

    virtual void OnLoaded() {}  // the values are in
};

// The bytes of an ".xml", ".json", ".txt" or ".bytes" file.
class TextAsset final : public Asset {
public:
    using AssetKind = TextAsset;

    std::string text;
    std::string fileName;  // for messages
};
