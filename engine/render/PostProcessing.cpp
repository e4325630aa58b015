#include "engine/render/PostProcessing.h"

#include "engine/core/DataFile.h"
#include "engine/core/Resources.h"

namespace engine
{

namespace
{
const Registration<PostProcessing> REGISTRATION("PostProcessing");
} // namespace

std::shared_ptr<PostProcessingProfile> PostProcessingProfile::LoadResource(const std::string& inPath)
{
	const std::optional<std::string> file = Resources::FindFile(inPath, {".look"});
	auto profile = std::make_shared<PostProcessingProfile>();
	return file && DataFile::Read(*file, *profile) ? profile : nullptr;
}

void PostProcessing::Describe(TypeDescription& outType)
{
	outType.Field("Profile", &PostProcessing::m_Profile);
}

} // namespace engine
