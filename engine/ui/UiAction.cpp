#include "engine/ui/UiAction.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"

namespace engine
{

void UiAction::Run() const
{
	if (Target && !Target->Call(Operation, {Number, Text}))
	{
		Log::Error("'" + Target->Name() + "' has no operation '" + Operation + "'");
	}
}

void UiAction::RunAll(const std::vector<UiAction>& inActions)
{
	// An action may end the life of what holds the list.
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

} // namespace engine
