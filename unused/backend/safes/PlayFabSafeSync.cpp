/*
 * Turns each operation on a safe slot into a cloud function call. RunSlotFunction does the shared
 * work: it adds the player ID to the parameter, waits for the answer and sets the two flags of the
 * result. The methods differ in the function's name, the parameter and the way the answer is read.
 * Those that pass no reader have nothing to report beyond the flags.
 */
#include "unused/backend/safes/PlayFabSafeSync.h"

#include "game/core/data/JsonRecord.h"
#include "unused/backend/safes/SlotFunction.h"

// The inherited flags are left out on purpose of the binding: RunSlotFunction sets them, not the
// answer.
void PlayFabSafeSyncRemainingTimeResult::Members(JsonMembers& ioMembers)
{
	ioMembers("RemainingTime", RemainingTime);
	ioMembers("TimeToDrill", TimeToDrill);
}

void PlayFabSafeSlotInfoResult::Members(JsonMembers& ioMembers)
{
	ioMembers("Name", Name);
	ioMembers("RemainingTime", RemainingTime);
	ioMembers("TimeToDrill", TimeToDrill);
	ioMembers("GoldSkip", GoldSkip);
}

engine::Task
PlayFabSafeSync::GiveSafeToFirstAvailableSlotTask(std::string inSafeType, std::string inSafeLeague,
                                                  std::shared_ptr<PlayFabGiveSafeToFirstAvailableSlotResult> outResult,
                                                  std::string inPlayFabId)
{
	// The answer is taken as one text, not as a record. The lambda captures the derived type
	// because RunSlotFunction sees only the base class and cannot reach Name.
	return RunSlotFunction(
	    "GiveSafeToFirstAvailableSlot", Json::Object{{"SafeLeague", inSafeLeague}, {"SafeType", inSafeType}}, outResult,
	    std::move(inPlayFabId), [outResult](const Json& inAnswer) { outResult->Name = inAnswer.ToText(); });
}

engine::Task PlayFabSafeSync::GiveSafeToPlayerSlotTask(int inIndex, std::string inSafeType, std::string inSafeLeague,
                                                       Result outResult, std::string inPlayFabId)
{
	// With no lambda to share it, outResult can be moved here.
	return RunSlotFunction("GiveSafeToPlayerSlot",
	                       Json::Object{{"Index", inIndex}, {"SafeLeague", inSafeLeague}, {"SafeType", inSafeType}},
	                       std::move(outResult), std::move(inPlayFabId));
}

engine::Task PlayFabSafeSync::StartSafeDrillingTask(int inIndex, Result outResult, std::string inPlayFabId)
{
	return RunSlotFunction("StartSafeDrilling", Json::Object{{"Index", inIndex}}, std::move(outResult),
	                       std::move(inPlayFabId));
}

engine::Task PlayFabSafeSync::GetRemainingTimeForSafeTask(int inIndex,
                                                          std::shared_ptr<PlayFabSafeSyncRemainingTimeResult> outResult,
                                                          std::string inPlayFabId)
{
	// Dereferencing outResult in the lambda needs no null check, since RunSlotFunction returns
	// before sending anything if it is null.
	return RunSlotFunction("GetRemainingTimeForSafe", Json::Object{{"Index", inIndex}}, outResult,
	                       std::move(inPlayFabId),
	                       [outResult](const Json& inAnswer) { JsonRecord::Read(inAnswer, *outResult); });
}

engine::Task PlayFabSafeSync::OpenDrilledSafeTask(int inIndex, Result outResult, std::string inPlayFabId)
{
	return RunSlotFunction("OpenDrilledSafe", Json::Object{{"Index", inIndex}}, std::move(outResult),
	                       std::move(inPlayFabId));
}

// Success in the flags means only that the answer was read. Whether the safe was opened is in
// m_Result: with too little gold the flags report success and m_Result is NotEnoughMoney.
engine::Task PlayFabSafeSync::OpenSafeForGoldTask(int inIndex, std::shared_ptr<PlayFabOpenSafeForGoldResult> outResult,
                                                  std::string inPlayFabId)
{
	using Outcome = PlayFabOpenSafeForGoldResult::OpenSafeForGoldEnum;
	return RunSlotFunction("OpenSafeForGold", Json::Object{{"Index", inIndex}}, outResult, std::move(inPlayFabId),
	                       [outResult](const Json& inAnswer) {
		                       int code = 0;
		                       JsonRecord::Read(inAnswer, code);
		                       // Codes 0 and 1 equal the enum's values and are cast, while -1
		                       // becomes NotEnoughMoney, whose value is 2. Any other code leaves
		                       // m_Result as it was. The range check also keeps a code of 2 from
		                       // being cast to NotEnoughMoney.
		                       if (code >= -1 && code <= 1)
		                       {
			                       outResult->m_Result =
			                           code == -1 ? Outcome::NotEnoughMoney : static_cast<Outcome>(code);
		                       }
	                       });
}

engine::Task PlayFabSafeSync::GetSafeSlotInfoTask(int inIndex, std::shared_ptr<PlayFabSafeSlotInfoResult> outResult,
                                                  std::string inPlayFabId)
{
	// Fills the fields of the result directly, by the names listed in its Members function.
	return RunSlotFunction("GetSafeSlotInfo", Json::Object{{"Index", inIndex}}, outResult, std::move(inPlayFabId),
	                       [outResult](const Json& inAnswer) { JsonRecord::Read(inAnswer, *outResult); });
}
