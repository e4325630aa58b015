#include "engine/render/PostProcessing.h"

#include "engine/core/DataFile.h"
#include "engine/core/Resources.h"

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

void PostProcessing::Describe(TypeDescription& outType)
{
	outType.Field("Profile", &PostProcessing::m_Profile);
}

} // namespace engine
