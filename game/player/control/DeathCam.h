#pragma once

#include "engine/core/Task.h"
#include "game/characters/health/ObjectStatus.h"

#include <vector>

class OutlineMesh;
class PlayerGameData;
class PlayerStatus;

// Death cam (a kill cam without replay): turns a dead player's view to the killer, who is the only character with a
// name and a white outline. If the killer can't be seen, it turns the view to where most of the surroundings are
// visible.
class DeathCam final : public engine::Trackable
{
public:
	// Keeps a reference to inEyes, which may later refer to another object.
	DeathCam(PlayerGameData& inData, PlayerStatus& inStatus, const engine::SceneObject& inBody,
	         const engine::Ref<engine::SceneObject>& inEyes);
	~DeathCam() override;

	// Start and stop reacting to the player's death.
	void Enable();
	void Disable();

	// Degrees to the right and up, relative to the body, which stays as it fell.
	float Turn() const { return m_Turn; }
	float Rise() const { return m_Rise; }

private:
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*);
	engine::Task Show();
	void End();

	bool IsKillerInSight() const;
	float TurnToKiller() const;
	// Turns the view up or down until the killer and the killer's name are visible.
	void RiseToKiller();
	// Returns the smallest turn with an open view, or else the one with the most room in front of it.
	float FindOpenView() const;
	void OutlineKiller(bool inIsOutlined);

	PlayerGameData& m_PlayerGameData;
	PlayerStatus& m_Status; // runs the task, which ends with it
	const engine::SceneObject& m_Body;
	const engine::Ref<engine::SceneObject>& m_Eyes;

	std::vector<engine::Ref<OutlineMesh>> m_Outlines;
	float m_Turn = 0.0f;
	float m_Rise = 0.0f;
};
