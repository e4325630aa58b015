#pragma once

#include "engine/core/Component.h"

namespace engine
{
struct Color;
}

class VaultDoor;

// Follows the state of the safe that belongs to a drill panel. Displays nothing at present.
class SafeStatusHUD final : public engine::Component
{
public:
	// inColor is the colour of the drill.
	void Init(VaultDoor* inDoor, const engine::Color& inColor);
	void Release();

	void SetPremiumSafe() {}
	void SetStandardSafe() {}
	void SetNone() {}
	void SetColor(const engine::Color&) {}

	static void Describe(engine::TypeDescription&) {}

	// --- Not called yet ---
	void ShowEmptyBags() {}
	void ShowOneFullBag() {}
	void ShowFullBags() {}

private:
	void OnSafeStateChanged(VaultDoor& inDoor);
	void OnSafeContentCountChanged(int) {}

	engine::Ref<VaultDoor> m_DrillVault;
};
