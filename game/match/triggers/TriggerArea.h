#pragma once

#include "engine/core/Component.h"
#include "game/core/scene/Physics.h"
#include "game/match/triggers/TriggerDefs.h"

#include <vector>

class MessageReceiver;

// Trigger volume: reports when the first object enters and when the last one leaves.
class TriggerAreaBase : public engine::Component
{
public:
	// Number of events. Other values are valid, too.
	enum TriggerCount : int
	{
		Infinite = -1,
		Once = 1
	};

	void HandleCreated() override;
	void HandleDisabled() override;
	void HandleTriggerEntered(engine::Collider& inOther) override;
	void HandleTriggerLeft(engine::Collider& inOther) override;

protected:
	virtual void OnEnter(engine::SceneObject& inSource) = 0;
	virtual void OnLeave(engine::SceneObject& inSource) = 0;

	static void DescribeArea(engine::TypeDescription& outType);

private:
	bool Counts(const engine::Collider& inOther) const;

	// --- Set in the level ---
	TriggerDefs::MessageType m_MessageType = TriggerDefs::MessageType::ServerAndClient;
	int m_LayerMask = Physics::AllTriggerColliders;
	int m_TriggerCount = Infinite;

	// --- Runtime state ---
	int m_TriggersLeftEnter = -1;
	int m_TriggersLeftExit = -1;
	int m_InsideTrigger = 0;
	bool m_IsEnabled = true;
};

// Sends messages to objects of the level when the area becomes occupied, and when it is empty again.
class TriggerArea final : public TriggerAreaBase
{
public:
	static void Describe(engine::TypeDescription& outType);

protected:
	void OnEnter(engine::SceneObject& inSource) override;
	void OnLeave(engine::SceneObject& inSource) override;

private:
	void Send(const std::vector<TriggerDefs::Message>& inMessages, engine::SceneObject& inSource) const;

	std::vector<TriggerDefs::Message> m_EnteringMessage{TriggerDefs::Message::On};
	std::vector<TriggerDefs::Message> m_LeavingMessage{TriggerDefs::Message::Off};
	std::vector<engine::Ref<MessageReceiver>> m_MessageReceivers;
	std::vector<engine::Ref<TriggerArea>> m_DeactivateAreasAfterEnter;
};
