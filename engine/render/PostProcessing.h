#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Shapes.h"

#include <memory>
#include <string>

namespace engine
{

// The look of a finished picture: data/PATH.look.
struct PostProcessingProfile
{
	float Exposure = 1.0f;
	float Contrast = 1.0f;
	float Saturation = 1.0f;
	Color Tint;
	float BloomThreshold = 0.8f;
	float BloomIntensity = 0.6f;
	float Vignette = 0.25f; // how much darker the corners are
	// Exposure, contrast and saturation stay where the quality leaves no effects.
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

// Stands beside a camera and works over its picture, as far as the quality allows.
class PostProcessing final : public Component
{
public:
	const std::shared_ptr<PostProcessingProfile>& Profile() const { return m_Profile; }
	void SetProfile(std::shared_ptr<PostProcessingProfile> inProfile) { m_Profile = std::move(inProfile); }

	// The look of the last camera on the screen that has one; null without.
	static const PostProcessingProfile* ProfileOfScreen();

	static void Describe(TypeDescription& outType);

private:
	std::shared_ptr<PostProcessingProfile> m_Profile;
};

} // namespace engine
