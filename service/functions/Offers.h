#pragma once

#include "service/accounts/Account.h"

namespace service
{

struct FunctionCall;

// Returns the daily offers. They are drawn when the player first needs them on a day, and stay the same until midnight.
Document OffersOfToday(const RequestContext& inContext, Account& inAccount);
Document PurchaseDailyOffer(FunctionCall& inCall);

} // namespace service
