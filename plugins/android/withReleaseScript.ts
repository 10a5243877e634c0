import { type ConfigPlugin, withAppBuildGradle } from 'expo/config-plugins';

/** The script signs releases, and lists the Android libraries for the licence notices. */
const withReleaseScript: ConfigPlugin = (config) =>
  withAppBuildGradle(config, (project) => {
    const line = "apply from: '../../scripts/release.gradle'\n";
    if (!project.modResults.contents.includes(line)) project.modResults.contents += line;
    return project;
  });

export default withReleaseScript;
