#pragma once

#include "engine/core/Task.h"

#include <functional>
#include <memory>
#include <string>

namespace AssetBundles
{
struct AssetKind;
}

// Reads one asset, within ten seconds. The callback gets it, or none.
namespace AssetBundlesLoader
{

using OnLoaded = std::function<void(std::shared_ptr<void>)>;

// From the built-in resources.
engine::Task LoadResource(std::string inBundleName, const AssetBundles::AssetKind* inKind, OnLoaded inOnLoaded);
// The first asset of the type in the bundle.
engine::Task LoadAssetBundle(std::string inBundleName, const AssetBundles::AssetKind* inKind, OnLoaded inOnLoaded);

} // namespace AssetBundlesLoader
