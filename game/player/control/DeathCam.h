#pragma once

#include "engine/core/Task.h"
#include "game/characters/health/ObjectStatus.h"

class PlayerStatus;

// Death cam: turns a dead player's view to where most of the surroundings are visible. Otherwise players who die in
// front of a shelf would see only the shelf.
class DeathCam final : public engine::Trackable
{
public:
	// Keeps a reference to inEyes, which may later refer to another object.
	DeathCam(PlayerStatus& inStatus, const engine::SceneObject& inBody, const engine::Ref<engine::SceneObject>& inEyes);

	// Start and stop reacting to the player's death.
	void Enable();
	void Disable();

	// Degrees to the right, relative to the body, which stays as it fell.
	float Turn() const { return m_Turn; }

private:
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*);
	engine::Task Show();
	// Returns the smallest turn with an open view, or else the one with the most room in front of it.
	float FindOpenView() const;

	PlayerStatus& m_Status; // runs the task, which ends with it
	const engine::SceneObject& m_Body;
	const engine::Ref<engine::SceneObject>& m_Eyes;

	float m_Turn = 0.0f;
};
