#include "tests/game/match/search/SimulatedPlayer.h"

#include "engine/core/Template.h"
#include "engine/frame/Frame.h"
#include "game/core/scene/Physics.h"
#include "game/player/control/PlayerController.h"

using engine::Vector3;

SimulatedPlayer::SimulatedPlayer(const Vector3& inStart)
    : m_Body(*engine::Template::Load("Players/Server").Instantiate()), m_Start(inStart)
{
	m_Body.SetLayer(Physics::Friend);
	m_Body.SetActive(true);
	// So that the player takes no damage and breaks no glass.
	for (engine::SceneObject* part : m_Body.Children())
	{
		part->SetActive(false);
	}
	// Steps take as long as the last frame.
	engine::Frame::Run(STEP);
	m_Move = m_Body.GetComponent<PlayerController>()->ControllerMove();
}

void SimulatedPlayer::StandAt(const Vector3& inPlace, bool inRuns)
{
	// A player in mid-air would go on falling there.
	while (!IsGrounded())
	{
		m_Body.SetPosition(m_Start);
		Step({});
	}
	m_Body.SetPosition(inPlace);
	m_Move->ForceStop();
	m_Move->ToggleSprint(inRuns);
}

void SimulatedPlayer::Step(const engine::Vector2& inWay, bool inJumps)
{
	m_Move->m_InputState.m_IsJumpKeyDown = inJumps;
	m_Move->UpdateInternal(STEP, inWay, {});
}

void SimulatedPlayer::Rest()
{
	StandAt(m_Start); // and not in the sea
	engine::Frame::Run(STEP);
}

Vector3 SimulatedPlayer::Place() const
{
	return m_Body.Position();
}

Vector3 SimulatedPlayer::EyeAt(const Vector3& inPlace)
{
	constexpr float HEIGHT = 1.62f; // of the camera in Players/Server
	return inPlace + Vector3::Up() * HEIGHT;
}

bool SimulatedPlayer::IsGrounded() const
{
	return m_Move->State().m_IsGrounded;
}

bool SimulatedPlayer::WasBlocked() const
{
	return m_Move->WasBlocked();
}
