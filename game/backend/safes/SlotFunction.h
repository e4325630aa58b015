#pragma once

#include "engine/core/Task.h"
#include "game/backend/safes/PlayFabSafeSync.h"
#include "game/core/data/Json.h"

#include <functional>

// The way of all tasks on slots: runs the function for the player and has its answer read into the result. A reader
// that throws makes it unsuccessful, and so does a refusal, of which the player is told; either way it is finished.
// Nothing is sent without a result.
engine::Task RunSlotFunction(std::string inFunction, Json inParameter, std::shared_ptr<PlayFabSafeSyncResult> outResult,
                             std::string inPlayFabId, std::function<void(const Json&)> inRead = {});
