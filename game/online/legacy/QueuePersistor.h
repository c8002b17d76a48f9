#pragma once

#include <list>
#include <string>

#include "game/online/legacy/NRequest.h"

// The file that would carry durable requests from one run to the next. Its records were never given a form, so it holds
// an empty line for each request, and gives none back.
class QueuePersistor {
public:
    static constexpr std::string_view DataFileName = "n_{0}_{1}.dat";

    static void Write(const NInstance& instance, const std::list<NRequest>& requests);
    static std::list<NRequest> Read(const NInstance& instance);  // throws for a file of anything else

private:
    static std::string GetFileName(const NInstance& instance);
    static std::string GetPath(const NInstance& instance);
    static NRequest StringToRequest(std::string_view line);
    static void Log(const NInstance& instance, std::string_view message);
};
