#include "game/assets/bundles/AssetBundlesLoader.h"

#include "engine/core/Log.h"
#include "game/assets/bundles/ResourceManager.h"

engine::Task AssetBundlesLoader::LoadResource(std::string inBundleName, const AssetBundles::AssetKind* inKind,
                                              OnLoaded inOnLoaded)
{
	// Fast: pictures and sounds are only read when they are first drawn or played.
	inOnLoaded(inKind->LoadResource(inBundleName));
	co_return;
}

engine::Task AssetBundlesLoader::LoadAssetBundle(std::string inBundleName, const AssetBundles::AssetKind* inKind,
                                                 OnLoaded inOnLoaded)
{
	const std::string file = engine::Resources::DataFolder() + "/Bundles/" + inBundleName;
	const std::shared_ptr<engine::AssetBundle> bundle = engine::AssetBundle::Open(file);
	std::shared_ptr<void> asset;
	if (bundle == nullptr)
	{
		engine::Log::Error("Can't load Asset (WWW error): " + file + "\nthe bundle is missing or damaged");
	}
	else
	{
		asset = inKind->LoadFirst(*bundle);
		if (asset == nullptr)
		{
			engine::Log::Error("Invalid type of asset bundle! " + inBundleName);
		}
	}
	inOnLoaded(std::move(asset));
	co_return;
}
