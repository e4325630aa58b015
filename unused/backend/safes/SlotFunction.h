#pragma once

#include "engine/core/Task.h"
#include "game/core/data/Json.h"
#include "unused/backend/safes/PlayFabSafeSync.h"

#include <functional>

// Runs a cloud function for a player's slots and passes its result to inRead. Unsuccessful if the backend refuses,
// which the player is told, or if inRead throws. outResult is finished in either case. Sends nothing if outResult is
// null.
engine::Task RunSlotFunction(std::string inFunction, Json inParameter, std::shared_ptr<PlayFabSafeSyncResult> outResult,
                             std::string inPlayFabId, std::function<void(const Json&)> inRead = {});
