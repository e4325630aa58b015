#pragma once

#include "game/presentation/quality/LODManager.h"
#include "game/settings/options/VideoQualities.h"

// Brings the player's video settings to the levels of quality and to the renderer, at the beginning of each scene and
// at every change.
class LODManagerComponent : public LODManager
{
public:
	void HandleCreated() override;
	void HandleDestroyed() override;

	void ApplySettings();
	void SetupCameras(bool) {}

	// These throw for what is no setting.
	static LODDefs::LOD ConvertVideoQuality(Settings::VideoQuality inValue);
	static LODDefs::LOD ConvertShaderQuality(Settings::ShaderQuality inValue);
	static float GetLODBias(Settings::VideoQuality inValue);
	static int GetPixelLightCount(Settings::VideoQuality inValue);
	// How often the pictures are halved.
	static int GetTextureQuality(Settings::TextureQuality inValue);

protected:
	virtual bool IsHighQualityBuild() const = 0;
	virtual void SetBasicQualitySettings();
	virtual void RegisterEvents() { SwitchEvents(true); }
	virtual void UnregisterEvents() { SwitchEvents(false); }
	void UpdateCameras(bool, bool) override {}

private:
	void SwitchEvents(bool inIsOn);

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

// What scenes have.
class LodManager_Wrapper final : public LODManagerComponent
{
public:
	void SetShadersToUseReflection(bool) {}
	// Lightmaps then only tell how bright it is, not from where.
	void RemoveDirectionLightmaps();

protected:
	bool IsHighQualityBuild() const override;
};
