/*
 * Shows how a resource class and its nested record list their fields: the outer Describe takes in
 * the base's ResourceName through f.Base, and each list names its items.
 */
#include "game/foundation/data/ZRXmlResource_Example.h"

#include "engine/data/Fields.h"

void ZRXmlResource_Example::ExampleClass::Describe(Fields<ExampleClass>& f) {
    FIELD(ExampleClassInteger);
    FIELD(ExampleClassString);
    FIELD(ExampleClassFloat);
    FIELD(ExampleClassBool);
}

void ZRXmlResource_Example::Describe(Fields<ZRXmlResource_Example>& f) {
    f.Base<ZRXmlResource>();
    FIELD(TestInteger);
    FIELD(TestString).AsElement();
    FIELD(TestFloat);
    FIELD(TestBool);
    FIELD(TestExampleClass);
    FIELD(TestListOfFloats).ItemsNamed("float");
    FIELD(TestListOfExampleClasses).ItemsNamed("ExampleClass");
}
