#pragma once

#include "engine/core/Event.h"
#include "game/net/schema/EventListeners.h"
#include "game/stats/feed/MessageHolders.h"

namespace engine
{
class Connection;
}

// Sends messages to players during a match: kill feed, own kills and deaths, abilities. Clients pass them to the
// registered handlers. Part of the match's scene.
class MessageManager final : public GlobalEventListener
{
public:
	using MessageType = ::MessageType;

	// Replaces the name after a suicide.
	static constexpr const char* YOURSELF = "YOURSELF";

	using TextHandler = engine::Callback<void(MessageType, const std::string&)>;
	template <class Message>
	using Handler = engine::Callback<void(const Message&)>;

	// --- On the server. Texts are cut to 140 characters, names to 20. ---
	// To all clients.
	static void SendNetMessage(MessageType inType, const std::string& inText);
	static void SendNetMessage(engine::Connection* inClient, MessageType inType, const std::string& inText);
	static void SendNetMessage(engine::Connection* inClient, const PersonalMessageHolder& inMessage);
	static void SendNetMessage(engine::Connection* inClient, const SystemMessageHolder& inMessage);

	// --- For listeners. Returns false if there is no manager yet: try again later. ---
	static bool RegisterForMessage(TextHandler inHandler)
	{
		return Register(&MessageManager::OnMessageReceived, std::move(inHandler));
	}
	static bool RegisterForMessage(Handler<SystemMessageHolder> inHandler)
	{
		return Register(&MessageManager::OnSystemMessageReceived, std::move(inHandler));
	}
	static bool RegisterForMessage(Handler<PersonalMessageHolder> inHandler)
	{
		return Register(&MessageManager::OnPersonalMessageReceived, std::move(inHandler));
	}
	static bool RegisterForMessage(Handler<ExtraAmmoMessageHolder> inHandler)
	{
		return Register(&MessageManager::OnExtraAmmoMessageReceived, std::move(inHandler));
	}
	static bool RegisterForMessage(Handler<JammerMessageHolder> inHandler)
	{
		return Register(&MessageManager::OnJammerMessageReceived, std::move(inHandler));
	}
	static void UnRegisterForMessage(const TextHandler& inHandler)
	{
		UnRegister(&MessageManager::OnMessageReceived, inHandler);
	}
	static void UnRegisterForMessage(const Handler<SystemMessageHolder>& inHandler)
	{
		UnRegister(&MessageManager::OnSystemMessageReceived, inHandler);
	}
	static void UnRegisterForMessage(const Handler<PersonalMessageHolder>& inHandler)
	{
		UnRegister(&MessageManager::OnPersonalMessageReceived, inHandler);
	}
	static void UnRegisterForMessage(const Handler<ExtraAmmoMessageHolder>& inHandler)
	{
		UnRegister(&MessageManager::OnExtraAmmoMessageReceived, inHandler);
	}
	static void UnRegisterForMessage(const Handler<JammerMessageHolder>& inHandler)
	{
		UnRegister(&MessageManager::OnJammerMessageReceived, inHandler);
	}

	// Like `RegisterForMessage`, for a component's member function until the component is next disabled.
	template <class Object, class... Args>
	static bool ListenForMessage(Object* inComponent, void (Object::*inHandler)(Args...))
	{
		const engine::Callback<void(Args...)> handler(inComponent, inHandler);
		if (!RegisterForMessage(handler))
		{
			return false;
		}
		inComponent->CallWhenDisabled([handler] { UnRegisterForMessage(handler); });
		return true;
	}

	void HandleCreated() override { m_Instance = this; }
	void HandleDestroyed() override { m_Instance = nullptr; }
	void OnEvent(G_MessageEvent& inEvent) override;
	void OnEvent(G_MessageSystemEvent& inEvent) override;
	void OnEvent(G_MessagePersonalEvent& inEvent) override;
	void OnEvent(G_MessageExtraAmmoEvent& inEvent) override;
	void OnEvent(G_MessageJammerEvent& inEvent) override;

private:
	static bool IsThere();

	template <class Event, class Listener>
	static bool Register(Event MessageManager::*inEvent, Listener inHandler)
	{
		if (!IsThere())
		{
			return false;
		}
		(m_Instance->*inEvent).Add(std::move(inHandler));
		return true;
	}
	template <class Event, class Listener>
	static void UnRegister(Event MessageManager::*inEvent, const Listener& inHandler)
	{
		if (m_Instance != nullptr)
		{
			(m_Instance->*inEvent).Remove(inHandler);
		}
	}

	static inline MessageManager* m_Instance = nullptr;

	engine::Event<MessageType, const std::string&> OnMessageReceived;
	engine::Event<const SystemMessageHolder&> OnSystemMessageReceived;
	engine::Event<const PersonalMessageHolder&> OnPersonalMessageReceived;
	engine::Event<const ExtraAmmoMessageHolder&> OnExtraAmmoMessageReceived;
	engine::Event<const JammerMessageHolder&> OnJammerMessageReceived;
};
