#pragma once

#include "engine/core/Resources.h"

#include <vector>

namespace engine
{

// Asset bundle: resources from outside the game's data, packed into one file by tools/make-bundle. Format: a line
// "HeistBundle 1", then for each file a line with its length and path, and its bytes.
class AssetBundle
{
public:
	// Returns nullptr and logs an error if the file is missing or damaged.
	static std::shared_ptr<AssetBundle> Open(const std::string& inFile);

	// Returns the resource of that name and type, or nullptr. Loaded resources outlive the bundle.
	template <class T>
	std::shared_ptr<T> Load(const std::string& inName) const
	{
		return Resources::Load<T>(m_Root + inName);
	}
	// Returns the first resource of that type, or nullptr.
	template <class T>
	std::shared_ptr<T> LoadFirst() const
	{
		std::shared_ptr<T> found;
		for (std::size_t i = 0; i < m_Names.size() && found == nullptr; ++i)
		{
			found = Load<T>(m_Names[i]);
		}
		return found;
	}
	bool Holds(const std::string& inName) const;

private:
	void Unpack(std::istream& inStream, const std::string& inFolder);

	std::string m_Root; // prefix of the paths of its resources
	std::vector<std::string> m_Names;
};

} // namespace engine
