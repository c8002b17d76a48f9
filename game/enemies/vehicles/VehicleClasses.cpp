/*
 * Adds the vehicle classes to ClassRegistry, one call for each type. TankTrackWheel has a Describe
 * too but no line here: it is a plain struct that TankTracks holds by value in its list of wheels.
 */
#include "engine/data/ClassRegistry.h"
#include "game/enemies/vehicles/AttackableAirVehicle.h"
#include "game/enemies/vehicles/AttackableHoverVehicle.h"
#include "game/enemies/vehicles/GroundVehicles.h"
#include "game/enemies/vehicles/TankTracks.h"
#include "game/enemies/vehicles/TeleporterController.h"
#include "game/enemies/vehicles/VehicleCrew.h"

void RegisterVehicleClasses() {
    ClassRegistry::Add<AttackableAirVehicle>();
    ClassRegistry::Add<AttackableGroundVehicle>();
    ClassRegistry::Add<AttackableHoverVehicle>();
    ClassRegistry::Add<AttackableMortarTank>();
    ClassRegistry::Add<AttackableMotorbike>();
    ClassRegistry::Add<AttackableSkyrazor>();
    ClassRegistry::Add<AttackableWarBuggy>();
    ClassRegistry::Add<TankTracks>();
    ClassRegistry::Add<TeleporterController>();
    ClassRegistry::Add<VehicleCrew>();
}
