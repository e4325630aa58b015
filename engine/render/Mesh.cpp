#include "engine/render/Mesh.h"

#include "engine/core/Resources.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/MeshShapes.h"

#include <utility>

namespace engine
{

namespace
{

// Returns nullptr for other paths.
MeshShape FindBuiltIn(std::string_view inPath)
{
	constexpr std::string_view FOLDER = "Shapes/";
	return inPath.starts_with(FOLDER) ? FindMeshShape(inPath.substr(FOLDER.size())) : nullptr;
}

} // namespace

std::shared_ptr<Mesh> Mesh::LoadResource(const std::string& inPath)
{
	if (FindBuiltIn(inPath) == nullptr && !Resources::FindFile(inPath, {".glb"}))
	{
		return nullptr;
	}
	auto mesh = std::make_shared<Mesh>();
	mesh->m_Path = inPath;
	return mesh;
}

void Mesh::Read() const
{
	if (m_Path.empty())
	{
		return;
	}
	// Lazy loading: logically const, although it changes Version().
	auto& self = const_cast<Mesh&>(*this);
	if (const MeshShape fill = FindBuiltIn(m_Path))
	{
		fill(self);
	}
	else if (DrawDevice::Current() != nullptr)
	{
		const std::optional<std::string> model = Resources::FindFile(std::exchange(m_Path, {}), {".glb"});
		DrawDevice::Current()->ReadModel(model.value_or(""), self);
	}
}

const std::vector<MeshVertex>& Mesh::Vertices() const
{
	Read();
	return m_Vertices;
}

const std::vector<std::uint32_t>& Mesh::Indices() const
{
	Read();
	return m_Indices;
}

const std::vector<Mesh::Part>& Mesh::Parts() const
{
	Read();
	return m_Parts;
}

const std::vector<MeshBone>& Mesh::Bones() const
{
	Read();
	return m_Bones;
}

engine::Bounds Mesh::Bounds() const
{
	Read();
	return m_Bounds;
}

void Mesh::SetGeometry(std::vector<MeshVertex>& ioVertices, std::vector<std::uint32_t>& ioIndices,
                       std::vector<Part> inParts)
{
	m_Path.clear();
	std::swap(m_Vertices, ioVertices);
	std::swap(m_Indices, ioIndices);
	m_Parts = std::move(inParts);
	if (m_Parts.empty())
	{
		m_Parts.push_back({0, static_cast<std::uint32_t>(m_Indices.size())});
	}
	m_Bounds = {m_Vertices.empty() ? Vector3() : m_Vertices.front().Position, {}};
	for (const MeshVertex& vertex : m_Vertices)
	{
		m_Bounds.Encapsulate(vertex.Position);
	}
	++m_Version;
}

} // namespace engine
