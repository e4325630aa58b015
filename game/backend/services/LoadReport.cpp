/*
 * Raises one message per request, for whichever copy reports first; the last copy to go reports a
 * failure if none did.
 */
#include "game/backend/services/LoadReport.h"

#include "engine/core/Log.h"
#include "game/core/messages/Messenger.h"

LoadReport::LoadReport(std::string inLabel) : m_State(std::make_shared<State>())
{
	m_State->Label = std::move(inLabel);
	// Passes count from 1, so once a load has begun, 0 marks a request outside of it.
	m_State->Pass = s_IsSending ? s_Pass : 0;
}

void LoadReport::BeginPass()
{
	++s_Pass;
	s_IsSending = true;
}

void LoadReport::EndPass()
{
	s_IsSending = false;
}

LoadReport::State::~State()
{
	// An exception that left the destructor would end the program.
	try
	{
		Announce(false);
	}
	catch (const std::exception& error)
	{
		engine::Log::Exception(Label, error);
	}
}

void LoadReport::State::Announce(bool inIsReceived)
{
	if (IsAnnounced)
	{
		return;
	}
	// Set before the broadcast, so a listener that reports the same request again raises no second
	// message.
	IsAnnounced = true;
	struct Mark // restores it even if a listener throws
	{
		bool Before;
		~Mark() { s_IsForeign = Before; }
	};
	const Mark mark{std::exchange(s_IsForeign, Pass != s_Pass)};
	Messenger<std::string>::Broadcast(inIsReceived ? Messages::PfDataReceived : Messages::PfDataFailed, Label);
}
