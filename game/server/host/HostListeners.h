#pragma once

#include "game/net/schema/EventListeners.h"
#include "game/server/host/Context.h"
#include "game/server/host/Signals.h"

class NetSessioningData;

// Turns network events into signals of the server's context. Must be below the context's object.

class NetStatusListener final : public GlobalEventListener, public View
{
public:
	void HandleCreated() override;
	void StartDone() override;
	// Quits: a server that can't be reached is useless.
	void StartFailed() override;
	void Connected(engine::Connection& inClient) override;
	void Disconnected(engine::Connection& inClient) override;

private:
	engine::Ref<NetSessioningData> m_SessioningData;
};

class NetAuthorizationListener final : public GlobalEventListener, public View
{
public:
	void OnEvent(PF_RequestAuthorizationEvent& inEvent) override;
};

// Forwards chat events to these signals. Nothing sets them yet.
class NetChatListener final : public GlobalEventListener
{
public:
	ChannelCreateRequestEventSignal* ChannelCreateRequest = nullptr;
	ChannelJoinRequestEventSignal* ChannelJoinRequest = nullptr;
	ChannelLeaveEventSignal* ChannelLeave = nullptr;
	ChatMessageEventSignal* ChatMessage = nullptr;

	void OnEvent(PF_ChannelCreateRequestEvent& inEvent) override { Pass(ChannelCreateRequest, inEvent); }
	void OnEvent(PF_ChannelJoinRequestEvent& inEvent) override { Pass(ChannelJoinRequest, inEvent); }
	void OnEvent(PF_ChannelLeaveEvent& inEvent) override { Pass(ChannelLeave, inEvent); }
	void OnEvent(PF_ChatMessageEvent& inEvent) override { Pass(ChatMessage, inEvent); }

private:
	template <class Signal, class Event>
	static void Pass(const Signal* inSignal, Event& inEvent)
	{
		if (inSignal != nullptr)
		{
			(*inSignal)(inEvent);
		}
	}
};
