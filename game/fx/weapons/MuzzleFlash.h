#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <vector>

namespace engine
{
class Light;
class Material;
class Renderer;
template <class Record>
class RecordDescription;
} // namespace engine

namespace LODDefs
{
enum class LOD;
}

// Muzzle flash: a textured mesh and lights that fade together. Does nothing without a renderer on its object.
class MuzzleFlash : public engine::Component
{
public:
	// For a single shot.
	void Flash();
	// For sustained fire: the lights flicker between this fraction and their full intensity until StopFlashing().
	void StartFlashing(float inLightDecreaseNormalized);

	void SetLightIntensityNormalized(float inShare);
	void SwitchEverything(bool inIsOn);

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override { ++m_TaskID; }

	// --- Not called yet ---
	void StopFlashing();

private:
	struct LightHolder
	{
		engine::Ref<engine::Light> m_Light;
		float m_InitialIntensity = 1.0f;
		float m_InitialRange = 5.0f;
		int InitialLayerMask = 0;

		static void Describe(engine::RecordDescription<LightHolder>& outRecord);
	};

	void HandleEnemyWeaponQuality(LODDefs::LOD inLevel);
	bool CanFlash() const;
	void Roll();
	engine::Task StartFlash(int inTaskID);
	engine::Task FlashLights(int inTaskID, float inLowest);

	std::vector<LightHolder> m_MuzzleFlashLights;
	float m_FlashDuration = 0.2f;
	bool m_IsOnPlayersWeapon = false; // other players' flashes depend on effect quality

	int m_TaskID = 0;
	engine::Ref<engine::Renderer> m_Renderer;
	std::shared_ptr<engine::Material> m_Material;
	engine::Color m_OriginalColor;
};
