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

// Lends out the marks for people, hits and grenades, and remembers whose they are. A scene may be without one.
class IndicatorManagerHUD final : public Singletons::ComponentSingleton<IndicatorManagerHUD>
{
public:
	// A name and health, so far above the target's place.
	void CreatePlayerIndicator(engine::SceneObject& inTarget, const std::string& inName, MultiplayerDefs::Side inSide,
	                           ObjectStatus& inStatus, float inOffset);
	// Who has that name over his head, and of several the one on that side; none for whoever has none.
	engine::SceneObject* FindPlayer(const std::string& inName, MultiplayerDefs::Side inSide) const;
	// A number that flies away and returns by itself.
	void CreateDamageIndicator(engine::SceneObject& inTarget, const engine::Vector3& inHitPoint, float inDamage,
	                           const engine::Vector3& inNormal, float inOffset);
	// A warning of something that flies or lies around.
	void CreateGrenadeIndicator(engine::SceneObject& inTarget, float inExplosionRadius, WeaponDefs::WeaponID inWeapon);
	// The target's oldest mark, if it has any.
	void DestroyIndicator(const engine::SceneObject& inTarget);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleDestroyed() override;

private:
	using Pool = std::shared_ptr<SceneObjectPool<IndicatorHUDBase>>;

	struct IndicatorHolder
	{
		const engine::SceneObject* m_Transform; // only compared
		engine::Ref<IndicatorHUDBase> m_IndicatorHud;
	};

	// Made and woken ahead, so that nothing is made in the middle of a fight.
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
