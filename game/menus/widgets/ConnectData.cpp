#include "game/menus/widgets/ConnectData.h"

#include "engine/core/Fields.h"
#include "engine/core/Log.h"
#include "engine/ui/InputField.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "game/core/messages/DataConnector.h"
#include "game/core/messages/MessageNames.h"

namespace
{

const engine::Registration<ConnectData> CONNECT_DATA("ConnectData");

} // namespace

void ConnectData::Describe(engine::TypeDescription& outType)
{
	outType.Field("Connection", &ConnectData::Connection);
	outType.Field("Target", &ConnectData::Target);
}

void ConnectData::RegisterTargets()
{
	if (!Target)
	{
		Target = &Holder();
	}
	if (auto* field = Target->GetComponent<engine::InputField>())
	{
		EventDoConnect = [field = engine::Ref(field)](const std::string& inText) { field->SetText(inText); };
	}
	else if (auto* label = Target->GetComponent<engine::Label>())
	{
		EventDoConnect = [label = engine::Ref(label)](const std::string& inText) { label->SetText(inText); };
	}
	else if (auto* button = Target->GetComponent<engine::Selectable>())
	{
		EventDoConnect = [button = engine::Ref(button)](const std::string& inText) {
			button->SetInteractable(inText == KEnabled);
		};
	}
}

void ConnectData::HandleStarted()
{
	if (Connection.empty())
	{
		return;
	}
	if (const std::optional<Messages> message = FindMessage(Connection))
	{
		DataConnector::AddListener<std::string>(*message, {this, &ConnectData::ConnectEventHandler});
	}
	else
	{
		engine::Log::Error(Connection + " is not a member of the Messages enumeration.");
	}
}

void ConnectData::ConnectEventHandler(std::string inText)
{
	if (Target && EventDoConnect)
	{
		EventDoConnect(inText);
	}
}
