#pragma once

#include "engine/net/NetBehaviour.h"
#include "game/net/schema/SchemaNames.h"

#include <vector>

struct ClientHolder;

// Blocks the way out of the start areas until the round begins. Its only networked value changes a few times a match,
// so the entity is frozen most of the time and unfrozen periodically for late joiners.
class NetSceneBlocker final : public engine::NetBehaviourOf<IB_SceneBlocker>
{
public:
	// Only has an effect with authority, or on the client of a tutorial.
	void TurnSceneBlockersOn(bool inAreOn);

	void HandleCreated() override;
	void HandleEnabled() override;
	void Attached() override;
	void SimulateOwner() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void TurnCollisionsOn(bool inAreOn);
	void HandleWantBlockersOnChanged();
	void HandleClientCreated(ClientHolder& inClient);
	void StartFreezeTask();
	engine::Task FreezeLater(int inTaskId);

	std::vector<engine::Ref<engine::SceneObject>> m_StartAreas;

	std::vector<engine::Ref<engine::SceneObject>> m_Blockers;
	bool m_WantBlockersOn = false;
	int m_FreezeTaskID = 0;
};
