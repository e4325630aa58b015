#include "game/match/triggers/TriggerArea.h"

#include "engine/core/Fields.h"
#include "engine/net/Network.h"
#include "engine/physics/Collider.h"
#include "game/match/triggers/MessageReceiver.h"

namespace
{

const engine::Registration<TriggerArea> TRIGGER_AREA_REGISTRATION("TriggerArea");

} // namespace

void TriggerAreaBase::DescribeArea(engine::TypeDescription& outType)
{
	outType.Field("m_MessageType", &TriggerAreaBase::m_MessageType);
	outType.Field("m_LayerMask", &TriggerAreaBase::m_LayerMask);
	outType.Field("m_TriggerCount", &TriggerAreaBase::m_TriggerCount);
}

void TriggerAreaBase::HandleCreated()
{
	m_TriggersLeftEnter = m_TriggerCount;
	m_TriggersLeftExit = m_TriggerCount;
	m_IsEnabled = m_MessageType != TriggerDefs::MessageType::ServerOnly || !engine::Network::IsClient();
}

void TriggerAreaBase::HandleDisabled()
{
	// An inactive area receives no leave events. When activated again, it receives enter events for all objects inside.
	if (!Holder().IsActive())
	{
		m_InsideTrigger = 0;
	}
}

bool TriggerAreaBase::Counts(const engine::Collider& inOther) const
{
	return m_IsEnabled && (m_LayerMask >> inOther.Holder().Layer() & 1) != 0;
}

void TriggerAreaBase::HandleTriggerEntered(engine::Collider& inOther)
{
	if (Counts(inOther) && ++m_InsideTrigger == 1 && m_TriggersLeftEnter != 0)
	{
		--m_TriggersLeftEnter;
		OnEnter(inOther.Holder());
	}
}

void TriggerAreaBase::HandleTriggerLeft(engine::Collider& inOther)
{
	if (Counts(inOther) && --m_InsideTrigger == 0 && m_TriggersLeftExit != 0)
	{
		--m_TriggersLeftExit;
		OnLeave(inOther.Holder());
	}
}

void TriggerArea::Describe(engine::TypeDescription& outType)
{
	DescribeArea(outType);
	outType.Field("m_EnteringMessage", &TriggerArea::m_EnteringMessage);
	outType.Field("m_LeavingMessage", &TriggerArea::m_LeavingMessage);
	outType.Field("m_MessageReceivers", &TriggerArea::m_MessageReceivers);
	outType.Field("m_DeactivateAreasAfterEnter", &TriggerArea::m_DeactivateAreasAfterEnter);
}

void TriggerArea::OnEnter(engine::SceneObject& inSource)
{
	Send(m_EnteringMessage, inSource);
	for (const engine::Ref<TriggerArea>& area : m_DeactivateAreasAfterEnter)
	{
		if (area)
		{
			area->Holder().SetActive(false);
		}
	}
}

void TriggerArea::OnLeave(engine::SceneObject& inSource)
{
	Send(m_LeavingMessage, inSource);
}

void TriggerArea::Send(const std::vector<TriggerDefs::Message>& inMessages, engine::SceneObject& inSource) const
{
	for (const engine::Ref<MessageReceiver>& receiver : m_MessageReceivers)
	{
		for (const TriggerDefs::Message message : inMessages)
		{
			if (receiver)
			{
				receiver->FireTriggerMessage(message, &inSource);
			}
		}
	}
}
