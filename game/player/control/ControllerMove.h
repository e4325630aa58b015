#pragma once

#include "engine/maths/Vector.h"

namespace engine
{
class CharacterController;
template <class Record>
class RecordDescription;
} // namespace engine

class HumanGameData;

// Walks a player's body: the same steps on the client that steers it and on the server.
class ControllerMove final
{
public:
	// Metres a second.
	struct Moving
	{
		float m_WalkSpeed = 6.0f;
		float m_RunSpeed = 11.0f;

		static void Describe(engine::RecordDescription<Moving>& outRecord);
	};

	// The parameters may change later on.
	ControllerMove(HumanGameData& inData, const Moving& inParameters, engine::CharacterController& inBody);

	// The input is x to the right and y forward.
	void UpdateInternal(float inSeconds, const engine::Vector2& inInput, const engine::Vector3& inExtraVelocity);
	void ToggleSprint(bool inIsOn) { m_IsSprintActive = inIsOn; }
	void ForceStop();

private:
	HumanGameData& m_Data;
	const Moving& m_Parameters;
	engine::CharacterController& m_Body;
	bool m_IsSprintActive = false;
	float m_FallSpeed = 0.0f;
};
