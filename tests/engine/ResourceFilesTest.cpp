#include "engine/animation/AnimatorController.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Resources.h"
#include "engine/render/BakedLight.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Texture.h"
#include "engine/render/Window.h"
#include "engine/ui/Sprite.h"

#include "tests/support/LogLines.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <map>

using namespace engine;

namespace
{

template <class T>
bool Loads(const std::string& inPath)
{
	return Resources::Load<T>(inPath) != nullptr;
}

// Meshes are loaded lazily, when their vertices are first read.
bool LoadsMesh(const std::string& inPath)
{
	return Loads<Mesh>(inPath) && !Resources::Load<Mesh>(inPath)->Vertices().empty();
}

bool LoadsPicture(const std::string& inPath)
{
	return Loads<Texture>(inPath) && Resources::Load<Texture>(inPath)->Width() > 1;
}

bool LoadsLight(const std::string& inPath)
{
	return Loads<BakedLight>(inPath) && !Resources::Load<BakedLight>(inPath)->Probes().IsEmpty();
}

} // namespace

TEST(Data, EveryResourceFileLoads)
{
	const std::map<std::string, bool (*)(const std::string&)> loaders = {
	    {".animator", &Loads<AnimatorController>},
	    {".clips", &Loads<AnimationClips>},
	    {".glb", &LoadsMesh},
	    {".light", &LoadsLight},
	    {".look", &Loads<PostProcessingProfile>},
	    {".material", &Loads<Material>},
	    {".mixer", &Loads<AudioMixer>},
	    {".ogg", &Loads<AudioClip>},
	    {".png", &LoadsPicture},
	    {".sprite", &Loads<Sprite>},
	    {".wav", &Loads<AudioClip>},
	};
	const LogLines log;
	// Models and baked light are only loaded where something is rendered.
	WindowOptions options;
	options.IsOffscreen = true;
	ASSERT_TRUE(Window::Open(options));
	const std::filesystem::path top = Resources::DataFolder();
	for (const auto& entry : std::filesystem::recursive_directory_iterator(top))
	{
		const auto loader = loaders.find(entry.path().extension().string());
		if (loader != loaders.end())
		{
			const std::string path = entry.path().lexically_relative(top).replace_extension().string();
			EXPECT_TRUE(loader->second(path)) << path;
		}
	}
	EXPECT_THAT(log.Complaints(), testing::IsEmpty());
	Window::Close();
}
