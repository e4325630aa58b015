#pragma once

#include "engine/net/NetBehaviour.h"
#include "game/match/interaction/TargetObjectManager.h"
#include "game/net/schema/SchemaNames.h"

// Replicates to a client what its player is using. That client controls the entity, so only it receives the values.
class NetTargetState final : public engine::NetBehaviourOf<IB_TargetObject>
{
public:
	void SetHolder(engine::Ref<TargetObjectManager::ClientHolder> inHolder) { m_ClientHolder = std::move(inHolder); }

	void ControlGained() override;
	void SimulateOwner() override;

private:
	void HandleStateChanged();
	void HandleProgressChanged();
	void HandleTargetKindChanged();

	engine::Ref<TargetObjectManager::ClientHolder> m_ClientHolder;
};
