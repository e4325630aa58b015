/*
 * Passes its own enabling and disabling on to a list of receivers as Enable and Disable messages,
 * with its own object as the sender.
 */
#include "unused/match/triggers/SectorComponentMessageSender.h"

#include "engine/core/Fields.h"
#include "game/match/triggers/MessageReceiver.h"

namespace
{

const engine::Registration<SectorComponentMessageSender>
    SECTOR_COMPONENT_MESSAGE_SENDER_REGISTRATION("SectorComponentMessageSender");

} // namespace

void SectorComponentMessageSender::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_MessageReceivers", &SectorComponentMessageSender::m_MessageReceivers);
}

void SectorComponentMessageSender::HandleEnabled()
{
	Send(TriggerDefs::Message::Enable);
}

void SectorComponentMessageSender::HandleDisabled()
{
	Send(TriggerDefs::Message::Disable);
}

void SectorComponentMessageSender::Send(TriggerDefs::Message inMessage)
{
	for (const engine::Ref<MessageReceiver>& receiver : m_MessageReceivers)
	{
		// Skips empty entries and receivers that are already gone, which can happen when objects
		// are torn down together.
		if (receiver)
		{
			receiver->FireTriggerMessage(inMessage, &Holder());
		}
	}
}
