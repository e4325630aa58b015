#include "game/stats/feed/MessageManager.h"

#include "engine/core/ComponentType.h"
#include "engine/core/Log.h"
#include "engine/core/Unicode.h"
#include "engine/net/Connection.h"
#include "engine/net/Network.h"
#include "game/net/schema/MessageEvents.h"
#include "game/net/schema/tokens/NetConnectToken.h"

using MultiplayerDefs::Side;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<MessageManager> MESSAGE_MANAGER_REGISTRATION("MessageManager");

constexpr std::size_t MAX_TEXT_LENGTH = 140;

void SendText(const G_MessageEvent::Handle& outEvent, MessageType inType, const std::string& inText)
{
	outEvent->SetMessageType(static_cast<int>(inType));
	outEvent->SetMessage(std::string(engine::TruncateUtf16(inText, MAX_TEXT_LENGTH)));
	engine::Network::Send(outEvent);
}

// If a handler throws, the others still get the message.
template <class... Args>
void Tell(const engine::Event<Args...>& inEvent, const std::type_identity_t<Args>&... inArgs)
{
	for (const auto& handler : inEvent.Listeners())
	{
		try
		{
			handler(inArgs...);
		}
		catch (const std::exception& error)
		{
			engine::Log::Error("Exception in chat message handlers!");
			engine::LogListenerError(error);
		}
	}
}

} // namespace

// --- Sending ---

void MessageManager::SendNetMessage(MessageType inType, const std::string& inText)
{
	SendText(G_MessageEvent::Create(), inType, inText);
}

void MessageManager::SendNetMessage(engine::Connection* inClient, MessageType inType, const std::string& inText)
{
	SendText(G_MessageEvent::Create(inClient), inType, inText);
}

void MessageManager::SendNetMessage(engine::Connection* inClient, const PersonalMessageHolder& inMessage)
{
	const auto event = G_MessagePersonalEvent::Create(inClient);
	event->SetName(NetConnectToken::CutName(inMessage.Name));
	event->SetIsNameVictim(inMessage.IsNameVictim);
	event->SetSide(static_cast<int>(inMessage.Side));
	event->SetWeaponID(static_cast<int>(inMessage.WeaponId));
	event->SetSpriteIndex(inMessage.SpriteIndex);
	event->SetWeaponLevel(inMessage.WeaponLevel);
	event->SetSecondsOfRespawn(inMessage.SecondsOfRespawn);
	engine::Network::Send(event);
}

void MessageManager::SendNetMessage(engine::Connection* inClient, const SystemMessageHolder& inMessage)
{
	const auto event = G_MessageSystemEvent::Create(inClient);
	event->SetMessageType(static_cast<int>(inMessage.Type));
	event->SetSource(NetConnectToken::CutName(inMessage.Source));
	event->SetTarget(NetConnectToken::CutName(inMessage.Target));
	event->SetSourceSide(static_cast<int>(inMessage.SouceSide));
	event->SetTargetSide(static_cast<int>(inMessage.TargetSide));
	event->SetWeaponID(static_cast<int>(inMessage.WeaponId));
	engine::Network::Send(event);
}

// --- Registering ---

bool MessageManager::IsThere()
{
	if (m_Instance == nullptr)
	{
		engine::Log::Error("Message manager not initialized");
	}
	return m_Instance != nullptr;
}

// --- Receiving ---

void MessageManager::OnEvent(G_MessageEvent& inEvent)
{
	Tell(OnMessageReceived, static_cast<MessageType>(inEvent.MessageType()), std::string(inEvent.Message()));
}

void MessageManager::OnEvent(G_MessageSystemEvent& inEvent)
{
	Tell(OnSystemMessageReceived, {static_cast<MessageType>(inEvent.MessageType()), std::string(inEvent.Source()),
	                               static_cast<Side>(inEvent.SourceSide()), std::string(inEvent.Target()),
	                               static_cast<Side>(inEvent.TargetSide()), static_cast<WeaponID>(inEvent.WeaponID())});
}

void MessageManager::OnEvent(G_MessagePersonalEvent& inEvent)
{
	Tell(OnPersonalMessageReceived, {std::string(inEvent.Name()), inEvent.IsNameVictim(),
	                                 static_cast<Side>(inEvent.Side()), static_cast<WeaponID>(inEvent.WeaponID()),
	                                 inEvent.WeaponLevel(), inEvent.SpriteIndex(), inEvent.SecondsOfRespawn()});
}

void MessageManager::OnEvent(G_MessageExtraAmmoEvent& inEvent)
{
	Tell(OnExtraAmmoMessageReceived, {{std::string(inEvent.Name()), inEvent.SpriteIndex()}});
}

void MessageManager::OnEvent(G_MessageJammerEvent& inEvent)
{
	Tell(OnJammerMessageReceived, {{std::string(inEvent.Name()), inEvent.SpriteIndex()}, inEvent.Duration()});
}
