#pragma once

#include "engine/core/Task.h"
#include "engine/maths/Vector.h"
#include "game/core/scene/ComponentSingleton.h"
#include "game/menus/loadouts/turntable/ISceneRotator.h"

namespace engine
{
class Camera;
class ClipPlayer;
} // namespace engine

namespace MultiplayerDefs
{
enum class Side : int;
}

// Camera of a scene where a heister and a police officer stand opposite each other. Turns to either of them, also when
// the player taps the other one, and rises a little when the player drags on a character.
class SceneRotator final : public Singletons::ComponentSingleton<SceneRotator>, public ISceneRotator
{
public:
	void RotateToHeister() override;
	void RotateToCop() override;
	// Turns until the camera looks in that direction. Uses only inY, the yaw.
	engine::Task RotateToChar(float inX, float inY);
	void EnableRotating(bool inIsEnabled) { m_Enabled = inIsEnabled; }
	static float ClampAngle(float inAngle, float inMin, float inMax);

	MultiplayerDefs::Side Side() const { return m_Side; }

	void HandleStarted() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void TurnTo(MultiplayerDefs::Side inSide);
	void FollowTouch();
	void FollowMouse();
	void BeginPress(engine::Vector2 inPoint);
	void EndPress(engine::Vector2 inPoint);
	void DetectClick(engine::Vector2 inPoint);
	void RotateCamera();
	void GoToOriginalPosition();

	engine::Ref<engine::Camera> m_Camera;
	float m_CameraSpeed = 5.0f;
	float m_YSpeed = 120.0f;

	float m_X = 0.0f; // target yaw, negated
	float m_Y = 0.0f; // how far the player has dragged
	engine::Vector2 m_Firstpoint;
	engine::Vector3 m_OriginalPosition;
	MultiplayerDefs::Side m_Side{2}; // side that it looks at
	bool m_IsHit = false;            // the press began on a collider
	bool m_PressHitUi = false;       // the press began on a UI element
	bool m_Enabled = true;
	engine::TaskHandle m_Turning;
};

// Position of a side's character.
class CharacterPlace final : public engine::Component
{
public:
	MultiplayerDefs::Side Side() const { return m_Side; }
	// Move the character to its position for the loadouts, and back to that for the main menu.
	void Play();
	void PlayReverse();

	void HandleStarted() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void Run(float inSpeed, float inNormalizedTime);

	MultiplayerDefs::Side m_Side{};
	engine::Ref<engine::ClipPlayer> m_Animation;
};
