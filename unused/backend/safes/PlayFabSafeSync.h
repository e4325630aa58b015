/*
 * Declares the operations on safe slots and the results they fill. The caller creates a result,
 * passes it as a shared pointer, awaits the task and then reads the flags before the other fields.
 * All results derive from `PlayFabSafeSyncResult`, so that one function can set the flags without
 * knowing the rest.
 */
#pragma once

#include "engine/core/Task.h"

#include <memory>
#include <string>

class JsonMembers;

// --- Results of the tasks below ---

struct PlayFabSafeSyncResult
{
	// True once the request is over, whatever the outcome. It stays false in a new result if the
	// task throws for lack of a player ID.
	bool m_OperationFinished = false;
	// Has a meaning only once m_OperationFinished is true.
	bool m_OperationSuccessful = false;
};

struct PlayFabOpenSafeForGoldResult : PlayFabSafeSyncResult
{
	// Not the backend's own codes: it reports a lack of money as -1, which OpenSafeForGoldTask
	// translates to 2.
	enum class OpenSafeForGoldEnum : int
	{
		PlayfabFail = 0,
		PlayfabOk = 1,
		NotEnoughMoney = 2
	};

	// Starts as a failure, so a request without a usable answer does not look like an opened safe.
	OpenSafeForGoldEnum m_Result = OpenSafeForGoldEnum::PlayfabFail;
};

struct PlayFabSafeSyncRemainingTimeResult : PlayFabSafeSyncResult
{
	int RemainingTime = 0; // seconds
	int TimeToDrill = 0;

	void Members(JsonMembers& ioMembers);
};

struct PlayFabGiveSafeToFirstAvailableSlotResult : PlayFabSafeSyncResult
{
	std::string Name;
};

struct PlayFabSafeSlotInfoResult : PlayFabSafeSyncResult
{
	std::string Name;
	int RemainingTime = 0;
	int TimeToDrill = 0;
	int GoldSkip = 0;

	void Members(JsonMembers& ioMembers);
};

// The safe slots of any player. Unused: the menus call `PlayerActions`. Each task waits for the response. An empty
// player ID means the local player; if that is unknown too, the task throws std::invalid_argument.
class PlayFabSafeSync
{
public:
	using Result = std::shared_ptr<PlayFabSafeSyncResult>;

	static engine::Task
	GiveSafeToFirstAvailableSlotTask(std::string inSafeType, std::string inSafeLeague,
	                                 std::shared_ptr<PlayFabGiveSafeToFirstAvailableSlotResult> outResult,
	                                 std::string inPlayFabId);
	// Here the caller chooses the slot, while the task above leaves that to the backend.
	static engine::Task GiveSafeToPlayerSlotTask(int inIndex, std::string inSafeType, std::string inSafeLeague,
	                                             Result outResult, std::string inPlayFabId);
	static engine::Task StartSafeDrillingTask(int inIndex, Result outResult, std::string inPlayFabId);
	static engine::Task GetRemainingTimeForSafeTask(int inIndex,
	                                                std::shared_ptr<PlayFabSafeSyncRemainingTimeResult> outResult,
	                                                std::string inPlayFabId);
	static engine::Task OpenDrilledSafeTask(int inIndex, Result outResult, std::string inPlayFabId);
	static engine::Task OpenSafeForGoldTask(int inIndex, std::shared_ptr<PlayFabOpenSafeForGoldResult> outResult,
	                                        std::string inPlayFabId);
	static engine::Task GetSafeSlotInfoTask(int inIndex, std::shared_ptr<PlayFabSafeSlotInfoResult> outResult,
	                                        std::string inPlayFabId);
};
