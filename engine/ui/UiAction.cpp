/*
 * Runs the operations that data files bind to events. They are checked against the target's
 * components while being read, so a misspelt operation is reported then and not at the first
 * click; Run still logs calls that fail later.
 */
#include "engine/ui/UiAction.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

#include <algorithm>

namespace engine
{

void UiAction::Run() const
{
	// Without a target nothing happens, not even a log entry. Number and Text are both passed,
	// whichever the operation uses.
	if (Target && !Target->Call(Operation, {Number, Text}))
	{
		Log::Error("'" + Target->Name() + "' has no operation '" + Operation + "'");
	}
}

void UiAction::RunAll(const std::vector<UiAction>& inActions)
{
	// Copied, because an action may destroy the owner of the list.
	const std::vector<UiAction> actions = inActions;
	for (const UiAction& action : actions)
	{
		action.Run();
	}
}

void UiAction::Describe(RecordDescription<UiAction>& outRecord)
{
	outRecord.Field("Target", &UiAction::Target);
	outRecord.Field("Operation", &UiAction::Operation);
	outRecord.Field("Text", &UiAction::Text);
	outRecord.Field("Number", &UiAction::Number);
}

void ReadValue(const ValueSource& inSource, UiAction& outValue)
{
	RecordDescription<UiAction> record(inSource, outValue);
	UiAction::Describe(record);
	record.RefuseUnknown();
	// An action without a target is valid, and its operation can't be checked.
	if (!outValue.Target)
	{
		return;
	}
	const std::vector<Component*>& components = outValue.Target->Components();
	if (std::none_of(components.begin(), components.end(), [&](const Component* inComponent) {
		    return inComponent->Type().FindOperation(outValue.Operation) != nullptr;
	    }))
	{
		inSource.Fail("'" + outValue.Target->Name() + "' has no operation '" + outValue.Operation + "'");
	}
}

} // namespace engine
