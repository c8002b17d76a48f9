/*
 * Serves texts by block and id, loading a block when it is first asked for. Each registered block
 * pairs the current language's texts with the English ones, and Get tries them in that order
 * before it answers with the missing mark. The XML registry holds the loaded resources, while the
 * map here, kept for the run, holds what is in use.
 */
#include "game/foundation/text/ZRText.h"

#include <fmt/format.h>

#include <map>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "game/foundation/data/ZRXmlResourceContainer.h"
#include "game/foundation/data/ZRXmlResources.h"
#include "game/foundation/text/ZRLanguages.h"
#include "game/foundation/text/ZRTextBlock.h"

namespace {

struct RegisteredBlock {
    std::shared_ptr<ZRTextBlock> texts;
    std::shared_ptr<ZRTextBlock> english;  // behind a translation
};

// The transparent std::less<> lets find take a string_view without building a string.
struct TextBlocks : std::map<std::string, RegisteredBlock, std::less<>> {};

bool LoadBlockContainer(std::string_view blockId, ZRLanguage language) {
    return ZRXmlResourceContainer::Load(fmt::format("{}_{}", blockId, ZRLanguages::GetLanguageID(language)));
}

std::shared_ptr<ZRTextBlock> PrepareLoadedBlock(std::string_view blockId) {
    // Null when the id is unknown or its resource is of another type; callers must then register
    // nothing.
    std::shared_ptr<ZRTextBlock> block = ZRXmlResources::Instance().Find<ZRTextBlock>(blockId);
    if (block) {
        block->TransferToDictionary(EnumName(ZRText::s_currentPlatform));
    } else {
        Log::Error(fmt::format("the resource {} is no text block", blockId));
    }
    return block;
}

// All languages of a block have one resource name, so the English one passes through the registry and leaves it again.
std::shared_ptr<ZRTextBlock> LoadEnglishAside(std::string_view blockId) {
    ZRXmlResources& resources = ZRXmlResources::Instance();
    // This pointer keeps the translation alive while its name is lent to the English block. The
    // steps after the load also run when it fails, so the registry ends up with the translation
    // again.
    const std::shared_ptr<ZRXmlResource> translation = resources.Get(blockId);
    resources.Remove(blockId);
    auto english = LoadBlockContainer(blockId, ZRLanguage::en_GB) ? PrepareLoadedBlock(blockId) : nullptr;
    resources.Remove(blockId);
    resources.Add(blockId, translation);
    return english;
}

}  // namespace

const std::string& ZRText::Get(std::string_view blockId, std::string_view stringId, bool useInputMethodVariants) {
    static const std::string kMissingText(kMissing);
    const TextBlocks& blocks = PerRun<TextBlocks>();
    auto block = blocks.find(blockId);
    if (block == blocks.end()) {
        // A resource that is already in the registry needs only registering, not loading.
        if (ZRXmlResources::Instance().Get(blockId)) {
            RegisterBlock(blockId);
        } else {
            LoadAndRegisterBlock(blockId);
        }
        block = blocks.find(blockId);
        // A failed load leaves no entry behind, so the next Get for this block tries again.
        if (block == blocks.end()) return kMissingText;
    }
    const auto& [texts, english] = block->second;
    const std::string* text = texts->GetString(stringId, useInputMethodVariants);
    if (!text && english) text = english->GetString(stringId, useInputMethodVariants);
    return text ? *text : kMissingText;
}

void ZRText::LoadAndRegisterBlock(std::string_view blockId) {
    if (LoadBlockContainer(blockId, ZRLanguages::GetCurrentLanguage()) ||
        LoadBlockContainer(blockId, ZRLanguage::en_GB))
        RegisterBlock(blockId);
}

// Replaces an earlier registration of the same id, but keeps it when the resource proves to be no
// text block. In English the second block stays null, as it would only repeat the first.
void ZRText::RegisterBlock(std::string_view blockId) {
    const std::shared_ptr<ZRTextBlock> block = PrepareLoadedBlock(blockId);
    if (!block) return;
    const bool isEnglish = ZRLanguages::GetCurrentLanguage() == ZRLanguage::en_GB;
    PerRun<TextBlocks>()[std::string(blockId)] = {block, isEnglish ? nullptr : LoadEnglishAside(blockId)};
}

// The resource stays in the registry, so a later Get registers it again without reading the file.
void ZRText::UnregisterBlock(std::string_view blockId) { PerRun<TextBlocks>().erase(std::string(blockId)); }

void ZRText::UnregisterBlockAndUnload(std::string_view blockId) {
    UnregisterBlock(blockId);
    ZRXmlResources::Instance().Remove(blockId);
}

void ZRText::ReloadAllBlocks() {
    // Loops over a copy, since the body erases from and adds to the real map; `blockId` would
    // otherwise refer to a key that has just been destroyed. A block that loads in neither the
    // current language nor English drops out.
    for (const auto& [blockId, block] : TextBlocks(PerRun<TextBlocks>())) {
        UnregisterBlockAndUnload(blockId);
        LoadAndRegisterBlock(blockId);
    }
}

bool ZRText::IsBlockRegistered(std::string_view blockId) { return PerRun<TextBlocks>().contains(blockId); }
