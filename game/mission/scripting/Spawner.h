#pragma once

#include <string>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/mission/scripting/SpawnerBase.h"
#include "game/mission/scripting/SpawnerEnums.h"
#include "game/mission/scripting/SpawnerWaypoint.h"

class AttackableObject;
class CustomSpawnLocationData;

struct SpawnerPathSample {
    Vec3 vPos;  // both in the world
    Vec3 vDir;
    float fHalfWidth = 0;
};

using SpawnerPathSmoothing = PathSmoothing;

// Brings a number of like units in at its own place, and gives them a path to follow.
class Spawner : public SpawnerBase {
public:
    static void Describe(Fields<Spawner>& f);
    static constexpr const char* kSpawnablesFolder = "Templates/Spawnables/";
    static SceneObject* FindSpawnable(std::string_view name);  // a template

    void BeginSpawning() override;
    bool ProcessSpawning() override;  // at most one unit a call
    virtual bool SelectTemplate();    // whether there is one
    SceneObject* GetSelectedTemplate() const { return m_SelectedObjectTemplate; }
    void ResetSpawning() { m_eState = ESpawnerState::Ready; }
    ESpawnerState GetState() const { return m_eState; }
    void OnDespawn(const AttackableObject& unit);  // dead or alive

    // What a unit takes from it when it spawns.
    Vec3 GetSpawnOffset() const { return m_vSpawnOfs; }  // of the latest unit, in half widths
    const std::string& GetUnitID() const { return m_sUnitID; }
    void SetUnitID(std::string id) { m_sUnitID = std::move(id); }
    bool IsFriendly() const { return m_bFriendly; }
    void SetFriendly(bool friendly) { m_bFriendly = friendly; }
    int GetNumberToSpawn() const { return m_iNumToSpawn; }
    ECoverPointGroup GetCoverPointGroup() const { return m_eCoverPointGroup; }

    // Units that ride in a carrier.
    void SetCustomSpawnLocationData(Ref<CustomSpawnLocationData> location) { m_cCustomSpawnLocation = location; }
    void EnableVehicleUnitsArmorBuff();
    void AllowUnitsSpawnedInVehicleToMove(float removeArmorBuffDelay);
    std::vector<AttackableObject*> GetUnitsStuckAtSpawn() const;

    // Its path.
    std::vector<SpawnerWaypoint>& GetWaypoints() { return m_Waypoints; }
    SpawnerWaypoint* GetWayPoint(int index);  // none outside the list
    const std::vector<SpawnerPathPoint>& GetPoints() const { return m_aPoints; }
    float GetTotalLength() const { return m_aPoints.empty() ? 0 : m_aPoints.back().m_fDistance; }
    int GetNumSubdivSteps() const { return m_iSubdivSteps; }
    int WaypointToPathPoint(int index) const;
    int FindPointByDistance(float distance) const { return Path::FindSegment(m_aPoints, distance); }
    SpawnerPathSample SampleAtPoint(int index) const;
    SpawnerPathSample SampleAtWayPoint(int index) const { return SampleAtPoint(WaypointToPathPoint(index)); }
    SpawnerPathSample SampleAtDistance(float distance, Vec3 spawnOffset) const;  // straight on beyond its ends
    void SnapToGround();  // once it stands in its place, among its scenery

    void OnLoaded() override { BuildPoints(nullptr); }
    void OnFirstFrame() override { SelectTemplate(); }

    std::vector<SpawnerWaypoint> m_Waypoints;
    int m_iSubdivSteps = 2;  // path points from one waypoint to the next
    SpawnerPathSmoothing m_eSmoothing = SpawnerPathSmoothing::CatmullRom2D;
    bool m_bSnapToGround = true;
    std::string m_ObjectNameToSpawn;  // in Templates/Spawnables/; it holds over the next
    Ref<SceneObject> m_ObjectToSpawn;
    float m_fHalfWidth = 0;  // metres
    int m_iNumToSpawn = 1;
    float m_fMinSpawnDelay = 0;  // seconds between two units
    float m_fMaxSpawnDelay = 0;  // 0: all at once, in a ring; otherwise each takes a lane of the path
    Flags<ESpawnerFlags> m_iSpawnerFlags;
    ECoverPointGroup m_eCoverPointGroup = ECoverPointGroup::None;
    std::string m_sUnitID;  // by which key events and objectives know its units
    bool m_bFriendly = false;

    int m_iNumSpawned = 0;
    Ref<CustomSpawnLocationData> m_cCustomSpawnLocation;

protected:
    Ref<SceneObject> m_SelectedObjectTemplate;

private:
    static SceneObject* Opponent();
    bool ReadUnits(std::string_view text);
    bool ReadDelay(std::string_view text);
    bool ReadPath(std::string_view text);
    void BuildPoints(const SceneObject* ground);
    Vec3 PathDirectionToWorld(Vec3 direction) const;
    void SpawnUnit();
    Vec3 NextOffset();
    void PlaceInCarrier(SceneObject& object) const;
    template <class Unit>
    std::vector<Unit*> ActiveUnits() const;

    std::vector<SpawnerPathPoint> m_aPoints;
    std::vector<Ref<AttackableObject>> m_ActiveSpawnedAttackables;
    ESpawnerState m_eState = ESpawnerState::Ready;
    float m_fSpawnDelay = 0;  // seconds until the next unit
    float m_fSpawnAngle = 0;  // radians
    float m_fSpawnStep = 0;   // radians
    Vec3 m_vSpawnOfs;
    std::vector<int> m_aSpawnShuffle;
};
