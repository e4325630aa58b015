#pragma once

#include "service/accounts/Account.h"

namespace service
{

struct FunctionCall;

// Drawn at the first look on a day, and the same until midnight.
Json OffersOfToday(const RequestContext& inContext, Account& inAccount);
Json PurchaseDailyOffer(FunctionCall& inCall);

} // namespace service
