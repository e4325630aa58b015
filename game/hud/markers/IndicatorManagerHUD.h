#pragma once

#include "engine/core/Template.h"
#include "engine/maths/Vector.h"
#include "game/core/scene/ComponentSingleton.h"

#include <string>
#include <vector>

namespace MultiplayerDefs
{
enum class Side : int;
}
namespace WeaponDefs
{
enum class WeaponID : int;
}

class IndicatorHUDBase;
class ObjectStatus;
template <class T>
class SceneObjectPool;

// Shows the markers for characters, hits and grenades. Takes them from object pools and remembers their targets. A
// scene may have no manager.
class IndicatorManagerHUD final : public Singletons::ComponentSingleton<IndicatorManagerHUD>
{
public:
	static constexpr float NAME_OF_CHARACTER = 2.1f; // metres above the feet

	// Nameplate: the name and health bar of a character, inOffset above its position.
	void CreatePlayerIndicator(engine::SceneObject& inTarget, const std::string& inName, MultiplayerDefs::Side inSide,
	                           ObjectStatus& inStatus, float inOffset);
	// Floating damage number, which returns to its pool by itself.
	void CreateDamageIndicator(engine::SceneObject& inTarget, const engine::Vector3& inHitPoint, float inDamage,
	                           const engine::Vector3& inNormal, float inOffset);
	// Warning of a grenade or knife.
	void CreateGrenadeIndicator(engine::SceneObject& inTarget, float inExplosionRadius, WeaponDefs::WeaponID inWeapon);
	// Removes the target's oldest marker, if it has any.
	void DestroyIndicator(const engine::SceneObject& inTarget);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;

private:
	using Pool = std::shared_ptr<SceneObjectPool<IndicatorHUDBase>>;

	struct IndicatorHolder
	{
		const engine::SceneObject* m_Transform; // only compared, may be destroyed
		engine::Ref<IndicatorHUDBase> m_IndicatorHud;
	};

	// Creates and initializes the markers in advance, to avoid the cost in the middle of a fight.
	static Pool CreatePool(const engine::Template& inTemplate, engine::SceneObject* inContainer, int inSize);
	template <class Indicator>
	static Indicator* Acquire(const Pool& inPool);

	engine::Ref<engine::SceneObject> m_TrackedObjectParent;
	engine::Ref<engine::SceneObject> m_PlayerIndicatorParent;
	engine::Template m_GrenadeIndicator;
	engine::Template m_PlayerIndicator;
	engine::Template m_DamageIndicator;

	std::vector<IndicatorHolder> m_IndicatorHolders;
	Pool m_DamageIndicatorPool;
	Pool m_PlayerIndicatorPool;
	Pool m_GrenadeIndicatorPool;
};
