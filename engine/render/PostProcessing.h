#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <string>

namespace engine
{

// Post-processing settings: colour grading, bloom and vignette. Stored as data/PATH.look.
struct PostProcessingProfile
{
	float Exposure = 1.0f;
	float Contrast = 1.0f;
	float Saturation = 1.0f;
	Color Tint;
	float BloomThreshold = 0.8f;
	float BloomIntensity = 0.6f;
	float Vignette = 0.25f; // how much darker the corners are
	// Keeps exposure, contrast and saturation even if the quality settings disable effects.
	bool IsAlwaysGraded = false;

	static std::shared_ptr<PostProcessingProfile> LoadResource(const std::string& inPath);

	template <class Record>
	static void Describe(Record& outRecord)
	{
		outRecord.Field("Exposure", &PostProcessingProfile::Exposure);
		outRecord.Field("Contrast", &PostProcessingProfile::Contrast);
		outRecord.Field("Saturation", &PostProcessingProfile::Saturation);
		outRecord.Field("Tint", &PostProcessingProfile::Tint);
		outRecord.Field("BloomThreshold", &PostProcessingProfile::BloomThreshold);
		outRecord.Field("BloomIntensity", &PostProcessingProfile::BloomIntensity);
		outRecord.Field("Vignette", &PostProcessingProfile::Vignette);
		outRecord.Field("IsAlwaysGraded", &PostProcessingProfile::IsAlwaysGraded);
	}
};

// Post-processing for the camera on its object, as far as the quality settings allow.
class PostProcessing final : public Component
{
public:
	const std::shared_ptr<PostProcessingProfile>& Profile() const { return m_Profile; }
	void SetProfile(std::shared_ptr<PostProcessingProfile> inProfile) { m_Profile = std::move(inProfile); }

	// Profile of the last camera on the screen that has one, or nullptr.
	static const PostProcessingProfile* ProfileOfScreen();

	static void Describe(TypeDescription& outType);

private:
	std::shared_ptr<PostProcessingProfile> m_Profile;
};

} // namespace engine
