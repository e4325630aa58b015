#pragma once

#include "game/presentation/quality/LODManager.h"
#include "game/settings/options/VideoQualities.h"

// Applies the player's video settings to the quality levels and the renderer, at the start of each scene and at every
// change.
class LODManagerComponent : public LODManager
{
public:
	void HandleCreated() override;

	void ApplySettings();

	// The Convert functions throw std::out_of_range for invalid values.
	static LODDefs::LOD ConvertVideoQuality(Settings::VideoQuality inValue);
	static LODDefs::LOD ConvertShaderQuality(Settings::ShaderQuality inValue);
	static float GetLODBias(Settings::VideoQuality inValue);
	static int GetPixelLightCount(Settings::VideoQuality inValue);
	// Returns the number of mipmap levels to skip.
	static int GetTextureQuality(Settings::TextureQuality inValue);

	// --- Not called yet ---
	void SetupCameras(bool) {}

protected:
	virtual bool IsHighQualityBuild() const = 0;
	virtual void SetBasicQualitySettings();
	virtual void RegisterEvents();
	void UpdateCameras(bool, bool) override {}

private:
	void ModelsOnValueChanged(Settings::VideoQuality inValue);
	void ShadersOnValueChanged(Settings::ShaderQuality inValue);
	void EffectsOnValueChanged(Settings::VideoQuality inValue);
	void TexturesOnValueChanged(Settings::TextureQuality inValue);
	void ShadowsOnValueChanged(Settings::ShadowQuality inValue);
	void AnisotropyOnValueChanged(int inValue);
	void SSAOOnValueChanged(bool inValue);
	void DOFOnValueChanged(bool inValue);
	void MotionBlurOnValueChanged(bool) {}
	void VSyncOnValueChanged(int inValue);
};

// The component type that scenes use.
class LodManager_Wrapper final : public LODManagerComponent
{
public:
	// --- Not called yet ---
	void SetShadersToUseReflection(bool) {}
	// Only the colour lightmaps remain.
	void RemoveDirectionLightmaps();

protected:
	bool IsHighQualityBuild() const override;
};
