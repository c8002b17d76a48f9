#pragma once

#include <functional>
#include <string>

#include "engine/core/EnumNames.h"

enum class EPurchaseResult { Succeeded, Failed, Cancelled };
ENUM_NAMES(EPurchaseResult, Succeeded, Failed, Cancelled)

// How a purchase ended. The store's texts are empty where it gave none.
struct PurchaseResponse {
    EPurchaseResult Result = EPurchaseResult::Failed;
    std::string Message;
    std::string TransactionId;
    std::string Receipt, ReceiptSig;
    std::string ProductID;
};
