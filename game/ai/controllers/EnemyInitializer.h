#pragma once

#include "game/characters/appearance/VisibilityNotifier.h"

namespace engine
{
class CharacterController;
}

class AIController;
class AnimatorBase;
class BaseBrain_Component;
class BasicBrain;
class ICloakingDevice;
class ObjectStatus;

// Sets up the brain of a computer-controlled character, and gives access to the character's components.
class EnemyInitializer final : public VisibilityNotifier
{
public:
	// Sets the brain's level, size and visibility.
	void SetupEnemy(int inLevel);

	BaseBrain_Component* BrainComponent() const { return m_Brain.Get(); }
	BasicBrain* Brain() const;
	::AIController* AIController() const { return m_AIController.Get(); }
	engine::CharacterController* CharacterController() const { return m_CharacterController.Get(); }
	::AnimatorBase* AnimatorBase() const { return m_AnimatorBase.Get(); }

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override { ++m_RegisterTaskID; }

	// --- Not called yet ---
	ObjectStatus* RootObjectStatus() const { return m_RootObjectStatus.Get(); }

private:
	engine::Task WaitForPlayer(int inTaskID);

	engine::Ref<BaseBrain_Component> m_Brain;
	engine::Ref<::AIController> m_AIController;
	engine::Ref<engine::CharacterController> m_CharacterController;
	engine::Ref<::AnimatorBase> m_AnimatorBase;
	engine::Ref<ObjectStatus> m_RootObjectStatus;
	engine::Ref<ICloakingDevice> m_CloakingDevice; // may be nullptr
	int m_LevelIncreaseWithoutEmitter = 0;
	int m_RegisterTaskID = 0;
};
