#pragma once

/// In the setters of a property class, whose `change` also takes the key: that is the member's name.
#define CQ_CHANGE(member, value) change(member, value, #member)
