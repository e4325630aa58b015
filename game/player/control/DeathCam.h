#pragma once

#include "engine/core/Task.h"
#include "game/characters/health/ObjectStatus.h"

#include <vector>

class OutlineMesh;
class PlayerGameData;
class PlayerStatus;

// What the dead see: whoever has killed them. The view turns to him, and he alone has a name and a white outline. Where
// nobody can be seen they see the fight go on, and not the shelf before which they died.
class DeathCam final : public engine::Trackable
{
public:
	// The eyes may be exchanged.
	DeathCam(PlayerGameData& inData, PlayerStatus& inStatus, const engine::SceneObject& inBody,
	         const engine::Ref<engine::SceneObject>& inEyes);
	~DeathCam() override;

	// Follow the status, or no longer.
	void Enable();
	void Disable();

	// Degrees to the right and up, from where the body looks, which stays as it fell.
	float Turn() const { return m_Turn; }
	float Rise() const { return m_Rise; }

private:
	void HandleDestruction(float, DestructionDefs::DamageType, const HitInfo*);
	engine::Task Show();
	void End();

	bool IsKillerInSight() const;
	float TurnToKiller() const;
	// Up or down, until he is seen with his name.
	void RiseToKiller();
	// The smallest turn, or the one with most room before it.
	float FindOpenView() const;
	void OutlineKiller(bool inIsOutlined);

	PlayerGameData& m_PlayerGameData;
	PlayerStatus& m_Status; // the task runs on it, and ends with it
	const engine::SceneObject& m_Body;
	const engine::Ref<engine::SceneObject>& m_Eyes;

	std::vector<engine::Ref<OutlineMesh>> m_Outlines;
	float m_Turn = 0.0f;
	float m_Rise = 0.0f;
};
