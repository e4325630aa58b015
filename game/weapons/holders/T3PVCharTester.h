#pragma once

#include "engine/core/Component.h"

namespace engine
{
class Animator;
}

// Drives a character's animator by keys in a test scene:
// - W, S, E and Q walk forward, backward, right and left; A and D turn;
// - C crouches, left Shift runs, F shoots, R reloads and left Alt aims, each until the key is pressed again.
// STAND-IN: walking by itself along way-points comes with the bots' paths.
class T3PVCharTester final : public engine::Component
{
public:
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Walk();
	void Toggle();
	void TellAnimator();

	engine::Ref<engine::Animator> m_Animator;
	int m_WeaponType = 1;
	bool m_Shoot = false;
	bool m_Reload = false;
	bool m_Aim = false;
	bool m_Run = false;
	bool m_Crouch = false;
	float m_Speed = 2.0f; // when it walks
	float m_ActualSpeed = 0.0f;
	bool m_IsWalking = false;
};

// Keeps its camera as far from the character as it stood at first.
class CameraControllerFor3PVTest final : public engine::Component
{
public:
	void HandleStarted() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::SceneObject> m_Player;
	engine::Vector3 m_Offset;
};
