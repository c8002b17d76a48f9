#pragma once

#include <vector>

class ClassInfo;
class Component;
class RefBase;
class Referable;
class SceneObject;
struct BoundCall;
struct FieldType;

// Copies a tree of objects through the tables of its classes. While it works, each original's slot names its twin, so
// that a reference is re-pointed by one look-up and the original may be any tree with any present values.
class ObjectCopier {
public:
    // The copy belongs to nobody yet, and none of its steps has run.
    static SceneObject& CopyTree(const SceneObject& original);

    // Puts a component of a subclass in the place of `general`, with its values, and leads the references of its tree
    // there. Only for a tree that is still being built; `general` is deleted.
    static Component& Specialise(Component& general, const ClassInfo& subclass);

private:
    static SceneObject& CopyStructure(const SceneObject& original);
    static void CopyComponents(const SceneObject& original);
    static void ForgetTwins(const SceneObject& original);
    static void CopyFields(void* to, const void* from, const ClassInfo& info);
    static void CopyValue(void* to, const void* from, const FieldType& type);
    static void RepointTree(const SceneObject& object);
    static std::vector<BoundCall> Repointed(std::vector<BoundCall> calls);
    static void Repoint(RefBase& reference);
    static Referable*& TwinOf(const Referable& original);
};
