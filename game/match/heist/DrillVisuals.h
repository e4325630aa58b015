#pragma once

#include "engine/core/Trackable.h"
#include "engine/maths/Vector.h"

#include <memory>
#include <vector>

namespace engine
{
class ClipPlayer;
class Material;
class Renderer;
class Task;
} // namespace engine

class Drill;

// Visuals and sounds of a drill and its safe for each state, the same on every peer. The drill's template sets what
// they consist of.
class DrillVisuals final : public engine::Trackable
{
public:
	explicit DrillVisuals(Drill& inDrill) : m_Drill(inDrill) {}

	void HandleDrillCreated();
	void ShowState();
	// Call it when the local player has spawned.
	void ShowToPlayer();
	// Shows the state again if the local player has changed sides.
	void FollowSide();
	// inProgress: 0 to 1, how far it has drilled.
	void PlaceBody(float inProgress);
	// The icon where heisters can place the drill.
	void ShowDrillIcon(bool inIsVisible);

private:
	using Materials = std::vector<std::shared_ptr<engine::Material>>;

	bool IsStuck() const;
	void ShowPrepared();
	void ShowWork();
	void ShowStandstill();
	void ShowRest();

	void HideIndicator();
	void HideIndicatorFrom(bool inIsPolice);
	void ShowEffects(bool inAreOn);
	void CloseVault(bool inAreObjectsVisible);

	engine::Task HighlightVault();
	void OutlineVault();
	void AddStencil();
	void HandleContentCountChanged(int inCount);

	Drill& m_Drill;
	bool m_LastLocalCop = false;
	engine::Vector3 m_LocalPosition; // initial position of the body
	engine::Ref<engine::ClipPlayer> m_Animation;
	struct VaultRenderer
	{
		engine::Ref<engine::Renderer> Renderer;
		Materials Shared; // as set in the level
		Materials Own;    // copies with the outline's colour
	};
	std::vector<VaultRenderer> m_VaultRenderers;
	bool m_IsMaterialAdded = false;
};
