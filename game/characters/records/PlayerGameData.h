#pragma once

#include "game/characters/records/HumanGameData.h"

#include <memory>

class AimPointUpdater;
class MissionStatistic;
class PlayerStatus;
struct ClientInfo;

namespace engine
{
class Camera;
class CharacterController;
} // namespace engine

// Adds the player's part to the shared state of a human.
class PlayerGameData : public HumanGameData
{
public:
	// The match asks the player's hands to put the mask on.
	engine::Event<> OnMaskRequested;

	PlayerGameData();
	~PlayerGameData() override;

	// The local player, or nullptr.
	static PlayerGameData* CurrentClient();
	static bool IsCurrentClientDead();

	void HandleCreated() override;
	void HandleDestroyed() override;

	// nullptr if the human's status isn't a `PlayerStatus`.
	::PlayerStatus* PlayerState() const;
	void SetPlayerState(engine::Ref<::PlayerStatus> inState);

	engine::CharacterController* PlayerController() const { return m_PlayerController.Get(); }
	void SetPlayerController(engine::Ref<engine::CharacterController> inBody)
	{
		m_PlayerController = std::move(inBody);
	}
	engine::Camera* SceneCamera() const { return m_SceneCamera.Get(); }
	void SetSceneCamera(engine::Ref<engine::Camera> inCamera) { m_SceneCamera = std::move(inCamera); }
	::AimPointUpdater* AimPointUpdater() const { return m_AimPointUpdater.Get(); }
	void SetAimPointUpdater(engine::Ref<::AimPointUpdater> inUpdater) { m_AimPointUpdater = std::move(inUpdater); }
	// Shared with bullets in flight.
	const std::shared_ptr<::ClientInfo>& ClientInfo() const { return m_ClientInfo; }

	// Whether all weapons are loaded.
	bool IsPlayerReady() const { return m_IsPlayerReady; }
	void SetIsPlayerReady(bool inValue) { m_IsPlayerReady = inValue; }
	bool IsUsingTouch() const { return m_IsUsingTouch; } // always false: the game never sets it
	bool IsTurning() const { return m_IsTurning; }       // 180-degree turn
	void SetIsTurning(bool inValue) { m_IsTurning = inValue; }
	bool IsJumping() const { return m_IsJumping; }
	void SetIsJumping(bool inValue) { m_IsJumping = inValue; }

	// nullptr before `InitializeMissionStatistic`, which starts a new one.
	::MissionStatistic* MissionStatistic() const { return m_MissionStatistic.get(); }
	void InitializeMissionStatistic();

	// Called when the player uses an ability. The latest callback replaces the one before.
	void SetOnPlayerActive(engine::Callback<void()> inCallback) { m_OnPlayerActive = std::move(inCallback); }
	void OnPlayerActive() { m_OnPlayerActive(); }

	// Block or unblock the local player's input on behalf of inOwner: all of it, or combat only.
	static void BlockAll(bool inBlock, engine::Component& inOwner);
	static void BlockActions(bool inBlock, engine::Component& inOwner);

	// --- Not called yet ---
	MultiplayerDefs::Specialization MultiplayerSpecialization() const { return m_MultiplayerSpecialization; }
	void SetMultiplayerSpecialization(MultiplayerDefs::Specialization inValue)
	{
		m_MultiplayerSpecialization = inValue;
	}
	void SetIsUsingTouch(bool inValue) { m_IsUsingTouch = inValue; }

private:
	engine::Ref<engine::CharacterController> m_PlayerController;
	engine::Ref<engine::Camera> m_SceneCamera;
	engine::Ref<::AimPointUpdater> m_AimPointUpdater;
	std::shared_ptr<::ClientInfo> m_ClientInfo;
	std::unique_ptr<::MissionStatistic> m_MissionStatistic;
	MultiplayerDefs::Specialization m_MultiplayerSpecialization = MultiplayerDefs::Specialization::None;
	bool m_IsPlayerReady = false;
	bool m_IsUsingTouch = false;
	bool m_IsTurning = false;
	bool m_IsJumping = false;
	engine::Callback<void()> m_OnPlayerActive;
};
