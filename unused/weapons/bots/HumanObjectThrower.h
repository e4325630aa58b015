#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"

namespace engine
{
class AudioSource;
struct Vector3;
} // namespace engine

class EnemyInitializer;
class HumanAnimator;
class HumanBrain;

// Throws or spits an object when the bot's animation says so. The object is created in advance and reused.
class HumanObjectThrower : public engine::Component
{
public:
	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;

protected:
	virtual void SetupObject();
	void PlayThrowSound() const;
	bool IsBrainActive() const;

	engine::Ref<engine::SceneObject> m_ThrowFrom; // a hand, or the mouth
	engine::Ref<HumanAnimator> m_HumanAnimator;
	engine::Ref<HumanBrain> m_HumanBrain;
	engine::Ref<engine::SceneObject> m_ObjectToThrow;

private:
	engine::Template m_TemplateToThrow;
	engine::Ref<EnemyInitializer> m_EnemyInitializer;
	engine::Ref<engine::AudioSource> m_ThrowSound;
};
