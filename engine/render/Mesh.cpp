#include "engine/render/Mesh.h"

#include "engine/core/DataFile.h"
#include "engine/core/Resources.h"
#include "engine/render/DrawDevice.h"
#include "engine/render/MeshShapes.h"

namespace engine
{

namespace
{

// A file data/PATH.mesh: the bones that the shapes were placed around, then the shapes.
//
//     <Mesh><Bone Name="Chest" Position="0 1.3 0"/><Shape Kind="Box" Size="0.4 0.3 0.2" Bone="Chest"/></Mesh>
struct MeshFile
{
	struct Bone
	{
		std::string Name;
		Vector3 Position;
		Quaternion Rotation;

		static void Describe(RecordDescription<Bone>& outRecord)
		{
			outRecord.Field("Name", &Bone::Name);
			outRecord.Field("Position", &Bone::Position);
			outRecord.Field("Rotation", &Bone::Rotation);
		}
	};

	std::vector<Bone> Bones;
	std::vector<MeshShape> Shapes;

	static void Describe(RecordDescription<MeshFile>& outRecord)
	{
		outRecord.Entries("Bone", &MeshFile::Bones);
		outRecord.Entries("Shape", &MeshFile::Shapes);
	}
};

constexpr std::string_view BUILT_IN = "Shapes/";

bool FindBuiltIn(const std::string& inPath, MeshShape& outShape)
{
	const std::string name = inPath.starts_with(BUILT_IN) ? inPath.substr(BUILT_IN.size()) : std::string();
	if (name == "Cone")
	{
		outShape.Kind = MeshShape::ShapeKind::Cylinder;
		outShape.Top = {0.0f, 0.0f};
		return true;
	}
	if (name == "Plane")
	{
		outShape.Kind = MeshShape::ShapeKind::Quad;
		outShape.Rotation = Quaternion::FromEuler(-90.0f, 0.0f, 0.0f);
		return true;
	}
	const std::optional<MeshShape::ShapeKind> kind = EnumFromName<MeshShape::ShapeKind>(name);
	outShape.Kind = kind.value_or(MeshShape::ShapeKind::Box);
	return kind.has_value();
}

} // namespace

std::shared_ptr<Mesh> Mesh::LoadResource(const std::string& inPath)
{
	MeshShape shape;
	if (!FindBuiltIn(inPath, shape) && !Resources::FindFile(inPath, {".glb", ".mesh"}))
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
	// What was only waiting to be read is no change for those who look on.
	auto& self = const_cast<Mesh&>(*this);
	if (const std::optional<std::string> model = Resources::FindFile(m_Path, {".glb"}))
	{
		if (DrawDevice::Current() != nullptr)
		{
			m_Path.clear();
			DrawDevice::Current()->ReadModel(*model, self);
		}
		return;
	}
	const std::string path = std::exchange(m_Path, {});
	MeshFile file;
	MeshShape shape;
	if (FindBuiltIn(path, shape))
	{
		file.Shapes.push_back(shape);
	}
	else
	{
		DataFile::Read(Resources::FindFile(path, {".mesh"}).value_or(path), file);
	}
	std::vector<MeshBone> bones;
	for (const MeshFile::Bone& bone : file.Bones)
	{
		bones.push_back({bone.Name, Matrix4::FromPose(bone.Position, bone.Rotation, Vector3::One()).Inverse()});
	}
	MeshBuilder builder(std::move(bones));
	for (const MeshShape& one : file.Shapes)
	{
		builder.Add(one);
	}
	builder.Finish(self);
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
