#pragma once

#include "game/net/schema/EventListeners.h"
#include "game/server/host/Context.h"
#include "game/server/host/Signals.h"

class NetSessioningData;

// What the network tells becomes signals of the server's context. Below the context's object.

class NetStatusListener final : public GlobalEventListener, public View
{
public:
	void HandleCreated() override;
	void StartDone() override;
	// A server that nobody can reach is no use.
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

// Somebody who keeps the channels sets these; without him nobody hears.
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
