#pragma once

#include "engine/core/Task.h"

#include <functional>
#include <memory>
#include <string>

namespace AssetBundles
{
struct AssetKind;
}

// Load one asset. The callback gets nullptr if loading fails.
namespace AssetBundlesLoader
{

using OnLoaded = std::function<void(std::shared_ptr<void>)>;

// Loads a built-in resource.
engine::Task LoadResource(std::string inBundleName, const AssetBundles::AssetKind* inKind, OnLoaded inOnLoaded);
// Loads the first asset of the type in the bundle.
engine::Task LoadAssetBundle(std::string inBundleName, const AssetBundles::AssetKind* inKind, OnLoaded inOnLoaded);

} // namespace AssetBundlesLoader
