#pragma once

#include "engine/core/Subscriptions.h"
#include "engine/core/Template.h"
#include "engine/maths/Shapes.h"
#include "game/defs/characters/DestructionDefs.h"
#include "game/hud/markers/IndicatorHUDBase.h"

#include <string>
#include <vector>

namespace engine
{
class Canvas;
class Label;
} // namespace engine
namespace MultiplayerDefs
{
enum class Side : int;
}

class HealthCellHUD;
class ObjectStatus;
struct HitInfo;
template <class T>
class SceneObjectPool;

// Nameplate (name tag) above a player, a bot or a turret: the name, green for friends and red for enemies, and a
// health bar of cells, which includes the shield. It has its own canvas in the world, so that walls hide it together
// with the character, and the same size on the screen at every distance.
class PlayerIndicatorHUD final : public IndicatorHUDBase
{
public:
	static constexpr int CellHealt = 100; // health or shield points per cell

	void SetTarget(engine::SceneObject& inTarget, const std::string& inName, MultiplayerDefs::Side inSide,
	               ObjectStatus& inStatus, const engine::Vector3& inOffset);
	const std::string& Name() const;
	void CleanUp() override;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDestroyed() override;

protected:
	void IconUpdate(const engine::Vector3& inPosition, const engine::Camera& inCamera) override;

private:
	using Cells = std::vector<HealthCellHUD*>;

	engine::Task SetUpFieldOfView();
	// Waits until the target's status and the local player are known.
	engine::Task Initialize();

	void OnDamageReceived(float inDamage, float inShield, float inHealth, DestructionDefs::DamageType inType,
	                      const HitInfo* inHit, bool inIsTransferred);
	void OnDestruction(float inHealth, DestructionDefs::DamageType inType, const HitInfo* inHit);
	void OnReset();

	bool IsFriend() const;
	// Whether the head, the chest or an arm of the character is visible.
	bool IsSeen(const engine::Vector3& inPosition, const engine::Camera& inCamera) const;
	// Stacks the names of characters that stand close together.
	engine::Vector3 StackNameplate(const engine::Vector3& inPosition, const engine::Camera& inCamera) const;

	void UpdateCells();
	void CreateCells(int inCount, const engine::Color& inColor, Cells& outCells);
	static void ClearSliders(Cells& outCells);
	void FillCells(float inHealth, float inShield);
	static void UpdateSliders(float inRemaining, float inMaximum, const Cells& inCells);
	static int CountCells(float inAmount);

	engine::Ref<engine::SceneObject> m_Root;
	engine::Ref<engine::Label> m_NameText;
	engine::Ref<engine::SceneObject> m_CellsHolder;
	engine::Template m_HealthCellPrefab;

	engine::Ref<engine::Canvas> m_Canvas;
	float m_FontSize = 0.0f;
	engine::Vector3 m_InitialScale;
	std::shared_ptr<SceneObjectPool<HealthCellHUD>> m_HealthCellPool;
	Cells m_HealthCells; // owned by m_HealthCellPool
	Cells m_ArmorCells;
	float m_PlayerCameraFieldOfView = 65.0f; // degrees, without a scope

	engine::Ref<ObjectStatus> m_ObjectStatus;
	engine::Subscriptions m_StatusSubscriptions;
	MultiplayerDefs::Side m_Side{};
	engine::Color m_Color;
	bool m_IsInitialized = false;
};
