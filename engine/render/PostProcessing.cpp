#include "engine/render/PostProcessing.h"

#include "engine/core/DataFile.h"
#include "engine/core/Resources.h"
#include "engine/render/Camera.h"

namespace engine
{

namespace
{
const Registration<PostProcessing> POST_PROCESSING_REGISTRATION("PostProcessing");
} // namespace

std::shared_ptr<PostProcessingProfile> PostProcessingProfile::LoadResource(const std::string& inPath)
{
	return DataFile::Load<PostProcessingProfile>(inPath, ".look");
}

const PostProcessingProfile* PostProcessing::ProfileOfScreen()
{
	const PostProcessingProfile* profile = nullptr;
	for (const Camera* camera : Camera::All())
	{
		const auto* effects = camera->GetComponent<PostProcessing>();
		if (effects != nullptr && effects->IsRunning() && effects->Profile() != nullptr &&
		    camera->TargetTexture() == nullptr)
		{
			profile = effects->Profile().get();
		}
	}
	return profile;
}

void PostProcessing::Describe(TypeDescription& outType)
{
	outType.Field("Profile", &PostProcessing::m_Profile);
}

} // namespace engine
