#pragma once

#include "engine/core/Component.h"

#include <memory>
#include <vector>

namespace engine
{
class Animator;
class NavigationAgent;
class NavigationPath;
} // namespace engine

// Drives a character's animator by keys in a test scene:
// - W, S, E and Q walk forward, backward, right and left; A and D turn;
// - C crouches, left Shift runs, F shoots, R reloads and left Alt aims, each until the key is pressed again.
// With an agent it also walks by itself, from point to point or to any place around it.
class T3PVCharTester final : public engine::Component
{
public:
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void ChooseDestination();
	void GoToRandomPoint();
	void Walk();
	void Toggle();
	void SendToAnimator();

	bool m_UseNavMeshAgent = false;
	engine::Ref<engine::NavigationAgent> m_NavMeshAgent;
	engine::Ref<engine::Animator> m_Animator;
	int m_WeaponType = 1;
	bool m_Shoot = false;
	bool m_Reload = false;
	bool m_Aim = false;
	bool m_Run = false;
	bool m_Crouch = false;
	float m_Speed = 2.0f; // when it walks
	float m_ActualSpeed = 0.0f;
	int m_RandomPointRadius = 20; // metres
	std::vector<engine::Ref<engine::SceneObject>> m_Points;
	int m_Index = 0; // of the last point
	std::shared_ptr<engine::NavigationPath> m_NavMeshPath;
	bool m_IsWalking = false;
};

// Follows the character with the camera, at the initial offset.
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
