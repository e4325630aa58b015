#pragma once

#include "game/characters/records/PlayerControllerBase.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/player/control/ControllerLook.h"
#include "game/player/control/ControllerMove.h"

#include <memory>

namespace Fetchwell::AssetLoading::AssetLoaders
{
class AssetLoader_Weapon;
}

class PlayerData;

// On the body of the local player, and on that of every player on the server: moves and turns it, with a camera shake
// on landing and on damage. Input is blocked until all weapons are loaded.
class PlayerController final : public PlayerControllerBase
{
public:
	PlayerController();
	~PlayerController() override;

	// Returns nullptr until the body is activated.
	::ControllerMove* ControllerMove() const { return m_ControllerMove.get(); }
	// Returns nullptr until the first-person camera is loaded.
	::ControllerLook* ControllerLook() const { return m_ControllerLook.get(); }
	::PlayerData* PlayerData() const { return m_PlayerData.Get(); }
	::PlayerGameData* PlayerGameData() const { return m_PlayerGameData.Get(); }

	float GetYaw() const { return m_ControllerLook != nullptr ? m_ControllerLook->Yaw() : 0.0f; }
	float GetPitch() const { return m_ControllerLook != nullptr ? m_ControllerLook->Pitch() : 0.0f; }
	void SetAngle(float inYaw, float inPitch);
	bool IsReady() const override { return m_ControllerMove != nullptr && m_ControllerLook != nullptr; }
	void TurnTo(float inYaw) override;

	// Sent to the server: a press has triggered a jump. Stays set for a while, so that it doesn't get lost between two
	// commands.
	bool m_IsJumpKeyDown = false;

	// Armour changes the speeds.
	::ControllerMove::Moving m_Movement;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandlePhysicsStep() override;
	void HandleLateUpdate() override;
	void HandleDisabled() override;
	void HandleDestroyed() override;

private:
	using Spring = Springs::StiffnessAndDumping::AdvancedTransformSpring;

	void RegisterBody();
	void BlockInput(bool inBlock);
	void HandleAllWeaponsLoaded();
	void HandleCameraLoaded(engine::SceneObject& inCameraHolder, engine::SceneObject& inWeaponsHolder);
	void HandleDamage(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                  const HitInfo* inHit, bool inIsTransferred);
	void HandleCrouchingChanged(bool inIsCrouching);

	engine::Task KeepJumpKey(int inId);
	void WatchFall();
	void DoFall(float inSpeed);

	::ControllerLook::Looking m_Looking;

	engine::Ref<::PlayerData> m_PlayerData;
	engine::Ref<::PlayerGameData> m_PlayerGameData;
	engine::Ref<Fetchwell::AssetLoading::AssetLoaders::AssetLoader_Weapon> m_WeaponLoader;
	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<PlayerStatus> m_PlayerStatus;
	engine::Ref<engine::SceneObject> m_TransformLook; // rotated by the pitch
	std::unique_ptr<::ControllerMove> m_ControllerMove;
	std::unique_ptr<::ControllerLook> m_ControllerLook;
	std::unique_ptr<Spring> m_FallSpringController;
	std::unique_ptr<Spring> m_FallSpringWeaponCamera;
	std::unique_ptr<Spring> m_FallSpringSceneCamera; // only on the player's own client

	bool m_IsController = false;
	engine::Vector3 m_OriginalColliderOffset;
	float m_OriginalColliderHeight = 0.0f;
	double m_NextKickTimestamp = 0.0;
	int m_TaskID = 0;
	float m_MaxVelocityY = 0.0f; // highest speed of the fall, negative
	bool m_IsFalling = false;
};

// On a third-person model: its legs, for the footstep sounds.
class LegsPointer final : public engine::Component
{
public:
	std::vector<engine::Ref<engine::SceneObject>> m_LegTransforms;

	static void Describe(engine::TypeDescription& outType);
};
