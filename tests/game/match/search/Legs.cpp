#include "tests/game/match/search/Legs.h"

#include "engine/core/Template.h"
#include "engine/frame/Frame.h"
#include "game/core/scene/Physics.h"
#include "game/player/control/PlayerController.h"

using engine::Vector3;

Legs::Legs(const Vector3& inStart) : m_Body(*engine::Template::Load("Players/Server").Instantiate()), m_Start(inStart)
{
	m_Body.SetLayer(Physics::Friend);
	m_Body.SetActive(true);
	// Nothing hurts him, and no pane notices him.
	for (engine::SceneObject* part : m_Body.Children())
	{
		part->SetActive(false);
	}
	// How long a step takes is what the last frame took.
	engine::Frame::Run(STEP);
	m_Move = m_Body.GetComponent<PlayerController>()->ControllerMove();
}

void Legs::StandAt(const Vector3& inPlace, bool inRuns)
{
	// Whoever is in the air would go on falling there.
	while (!IsGrounded())
	{
		m_Body.SetPosition(m_Start);
		Step({});
	}
	m_Body.SetPosition(inPlace);
	m_Move->ForceStop();
	m_Move->ToggleSprint(inRuns);
}

void Legs::Step(const engine::Vector2& inWay, bool inJumps)
{
	m_Move->m_InputState.m_IsJumpKeyDown = inJumps;
	m_Move->UpdateInternal(STEP, inWay, {});
}

void Legs::Rest()
{
	StandAt(m_Start); // and not in the sea
	engine::Frame::Run(STEP);
}

Vector3 Legs::Place() const
{
	return m_Body.Position();
}

Vector3 Legs::EyeAt(const Vector3& inPlace)
{
	constexpr float HEIGHT = 1.62f; // of the camera in Players/Server
	return inPlace + Vector3::Up() * HEIGHT;
}

bool Legs::IsGrounded() const
{
	return m_Move->State().m_IsGrounded;
}

bool Legs::WasBlocked() const
{
	return m_Move->WasBlocked();
}
