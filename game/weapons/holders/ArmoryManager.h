#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Template.h"
#include "game/core/pools/SceneObjectPool.h"
#include "game/defs/weapons/WeaponDefs.h"

#include <map>

class PooledRigidbody;

namespace Fetchwell::AssetLoading
{

// Object pools of the bots' third-person weapons. Bots borrow weapons when they are enabled, and return them.
class ArmoryManager final : public engine::Component
{
public:
	// Receives a weapon from the pool, which must go back by `ReturnWeapon`, or nullptr.
	using OnWeapon = engine::Callback<void(PooledRigidbody*)>;
	using OnAmmo = engine::Callback<void(engine::SceneObject*)>;

	static void GetWeapon(WeaponDefs::WeaponID inWeapon, OnWeapon inCallback);
	static void ReturnWeapon(PooledRigidbody* inWeapon);

	bool IsLoading() const { return m_LoadRequests > 0; }

	void HandleCreated() override;
	void HandleDestroyed() override;

	// --- Not called yet ---
	// Preloads as many weapons as a single fight of this spawning manager can need. nullptr destroys all pools.
	static void SetSpawningManager(const engine::Component* inManager);
	static void GetAmmo(WeaponDefs::WeaponID inWeapon, OnAmmo inCallback);
	// Always false, because the names of weapons begin with "3PV_Weapon_", not "3PV_".
	static bool IsWeaponLoadable(WeaponDefs::WeaponID inWeapon);

private:
	using WeaponPool = SceneObjectPool<PooledRigidbody>;

	void SetupPools(const engine::Component* inManager);
	void ClearPools();
	// Returns false if nothing can be loaded.
	bool CreateLoadRequest(WeaponDefs::WeaponID inWeapon, int inCount);
	void HandleAssetLoaded(const std::shared_ptr<engine::Template>& inAsset, WeaponDefs::WeaponID inWeapon,
	                       int inCount);
	engine::Task GetWeaponInternal(WeaponDefs::WeaponID inWeapon, OnWeapon inCallback);
	PooledRigidbody* AcquireWeapon(WeaponDefs::WeaponID inWeapon);
	void HandleReturnedWeapon(PooledRigidbody& inWeapon);

	std::map<WeaponDefs::WeaponID, std::shared_ptr<WeaponPool>> m_WeaponPools;
	int m_LoadRequests = 0; // requests that are still loading

	static inline engine::Ref<ArmoryManager> m_THIS;
	static inline bool m_IsDestroyed = false;
};

} // namespace Fetchwell::AssetLoading
