#pragma once

#include "engine/core/Event.h"
#include "game/net/schema/EventListeners.h"

// The tutorial's prompts: sent by the server, confirmed by the player's client.
class NetTutorialEventListener final : public GlobalEventListener
{
public:
	enum class TutorialMessageType : int
	{
		Welcome = 0,
		MoveToSafe = 1,
		CopIsComing = 2,
		ShootButton = 3,
		DrillSafe = 4,
		MoveNearSafeHeister = 5,
		DrillPlanted = 6,
		DrillSecure = 7,
		SafeIsOpen = 8,
		PlayAsCop = 9,
		CopObjective = 10,
		MoveNearSafeCop = 11,
		DefendSafe = 12,
		SafeSecured = 13,
		Basics = 14,
		RememberSafes = 15
	};
	static constexpr std::size_t TYPES = 16;

	// Raised on the client, for the pop-up.
	static inline engine::Event<TutorialMessageType> OnMessage;

	static void SendTutorialMessageEventToClients(TutorialMessageType inType);
	static void SendTutorialMessageEventToServer(TutorialMessageType inType);

	using GlobalEventListener::OnEvent;
	void OnEvent(G_TutorialMessageEvent& inEvent) override;

private:
	static void SendTutorialMessageEvent(TutorialMessageType inType, bool inIsToServer);
	static void HandleEventOnServer(TutorialMessageType inType);
	static void HandleEventOnClient(TutorialMessageType inType);
};
